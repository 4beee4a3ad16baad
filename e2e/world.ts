import { type BrowserContext, test as base, expect, type Locator, type Page } from '@playwright/test'

export { expect }

/** The operator's server writes numbers as numbers or as texts, and the app reads both: `TEXTS=1` tries the latter. */
const texts = process.env.TEXTS === '1'

/** What is closing lies over the page for a moment more: taps wait until it has gone, as people do. */
const waitForClosing = (page: Page) =>
  page.addLocatorHandler(page.locator('[class*="leave-active"]').first(), async () => {}).catch(() => {})

/**
 * The app takes the second of two taps on one spot for the same one. Tests tap faster than any finger, so their taps count
 * as a second apart; a `dblclick` stays what it is.
 */
async function tapCalmly(context: BrowserContext) {
  for (const page of context.pages()) await waitForClosing(page)
  context.on('page', waitForClosing)
  await context.addInitScript(() => {
    const { get } = Object.getOwnPropertyDescriptor(Event.prototype, 'timeStamp')!
    let taps = 0
    const seen = new WeakMap<Event, number>()
    Object.defineProperty(MouseEvent.prototype, 'timeStamp', {
      get(this: MouseEvent) {
        if (!seen.has(this)) seen.set(this, this.detail === 1 ? ++taps : taps)
        return get!.call(this) + seen.get(this)! * 1000
      },
    })
  })
}

/** Every test has a world of its own on the local server; one that takes `complaints` fails on those of its page. */
export const test = base.extend<{ complaints: string[]; world: string; friend: (phone: string) => Promise<Page> }>({
  complaints: async ({ page }, use) => {
    const complaints: string[] = []
    page.on('pageerror', (error) => complaints.push(error.message))
    page.on('console', (message) => message.type() === 'error' && complaints.push(message.text()))
    await use(complaints)
    expect(complaints).toEqual([])
  },
  world: [
    async ({ context, baseURL }, use, info) => {
      await tapCalmly(context)
      const name = `test-${info.workerIndex}-${Date.now()}`
      await context.addCookies([{ name: 'world', value: name, url: baseURL! }])
      await context.request.post('/control/reset', { data: { texts } })
      await use(name)
    },
    { auto: true },
  ],
  /** Another phone in the same world. */
  friend: async ({ browser, baseURL, world }, use) => {
    const phones: BrowserContext[] = []
    await use(async (phone) => {
      const context = await browser.newContext()
      phones.push(context)
      await tapCalmly(context)
      await context.addCookies([{ name: 'world', value: world, url: baseURL! }])
      const page = await context.newPage()
      await loggedIn(page, phone)
      return page
    })
    for (const context of phones) await context.close()
  },
})

/** The page on top; those beneath are still in the document, and so is one that is sliding away. */
export const top = (page: Page) => page.locator('.page:not(.covered, [class*="leave-active"])')

/** The app leaves the front for a moment. */
export const comeBack = (page: Page) =>
  page.evaluate(async () => {
    for (const hidden of [true, false]) {
      Object.defineProperty(document, 'hidden', { value: hidden, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
      await new Promise(requestAnimationFrame)
    }
  })

interface Login {
  token: string
  exp: number
  user: { uid: number }
}

/** Asks the local server as the app would. */
export async function ask<T>(page: Page, path: string, data?: object, token?: string): Promise<T> {
  const reply = await page.request.fetch(path, {
    method: data ? 'POST' : 'GET',
    data,
    headers: token ? { 'X-Token': `Bearer ${token}` } : {},
  })
  const { status, message, data: answer } = await reply.json()
  if (status !== 200) throw new Error(`${path}: ${status} ${message}`)
  return answer as T
}

/** Begins as somebody who has logged in before. */
export async function loggedIn(page: Page, phone = '13800000000'): Promise<Login> {
  const login = await ask<Login>(page, '/control/login', { phone })
  await page.addInitScript(
    ([token, uid]) => {
      if (parent !== window || localStorage.getItem('seeded')) return // some frames have no storage
      localStorage.setItem('seeded', '1')
      localStorage.setItem('cache:LOGIN_STATUS_TOKEN', JSON.stringify({ value: token }))
      localStorage.setItem('cache:UID', JSON.stringify({ value: uid }))
    },
    [login.token, login.user.uid] as const,
  )
  return login
}

/** Takes a share of a break on which random shares are sold, and opens its order page. */
export async function openOrderPage(page: Page): Promise<number> {
  const { token } = await loggedIn(page)
  const breaks = await ask<{ product_id: number; random_tag: string; open_card_status: number | string }[]>(
    page,
    '/api/store/product/starCard/getIndexProductList?page=1&limit=20',
  )
  const { product_id } = breaks.find((item) => item.random_tag === '随机球员' && Number(item.open_card_status) === 1)!
  const share = { cart_num: 1, is_new: 1, product_id, product_type: 9 }
  const { cart_id } = await ask<{ cart_id: number }>(page, '/api/user/cart/create', share, token)
  await page.goto(`/pages/tear_down_card/tear_down_card_order?product_id=${product_id}&cart_id=${cart_id}`)
  return product_id
}

/** Taps what opens the payment page, answers there or doesn't, and comes back to the app. */
export async function payOutside(page: Page, opener: Locator, answer?: '已支付' | '取消支付') {
  const opened = page.context().waitForEvent('page')
  await opener.click()
  const checkout = await opened
  if (answer) {
    await checkout.getByRole('button', { name: answer }).click()
    await expect(checkout.getByRole('heading')).toBeVisible()
  }
  await checkout.close()
  await page.bringToFront()
}

/** One place of the server's state, such as "orders". */
export const stateOf = <T>(page: Page, place: string) => ask<T>(page, '/control/state', { place })
