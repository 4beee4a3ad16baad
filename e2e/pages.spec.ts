/*
 * Checks that the app's own stack of pages and the history of the browser stay in step. Most tests
 * open pages through a dispatched push message and go back by browser or button, then compare
 * three things: the address, the route of the top page and the number of layers. The rest deals
 * with what lies around the stack, such as scroll places, dialogs, failed loading, motion and
 * memory. The counts of layers build up within a test, so an added step shifts those after it.
 */
import type { Page } from '@playwright/test'
import { expect, test, top } from './world'

/** The page stack on real screens. Messages of the operator open them, as they open any page of the app. */
const WIDGETS = 'pages/dev/widgets'
const ARTICLE = 'pages/news_details/index'
const PLAIN = 'pages/users/official/index'
const HOME = 'pages/home/home'

// An init script runs before the page's own scripts and again after each reload, so the app finds
// the host with push from its start.
test.beforeEach(({ page }) =>
  page.addInitScript(() => {
    Object.assign(globalThis, { lumivexHost: { plugins: { BasicFunctionModule: { hasPush: true } } } })
  }),
)

/**
 * Sends the message and doesn't wait for a page. That is why it is also used alone where no page
 * may open.
 */
const tapMessage = (page: Page, url: string) =>
  page.evaluate((url) => {
    dispatchEvent(new CustomEvent('lumivex:push', { detail: { message_type: 'intent', url } }))
  }, url)

/** The address and the page on top agree, and the layers in the document are those that are still alive. */
async function expectPages(page: Page, address: string, layers: number) {
  await expect(page).toHaveURL(`/${address}`)
  // The route is the address without its query: for "pages/news_details/index?id=159" it is
  // "pages/news_details/index".
  await expect(top(page)).toHaveAttribute('data-route', address.split('?')[0]!)
  await expect(page.locator('.page')).toHaveCount(layers)
}

async function open(page: Page, address: string, layers: number) {
  await tapMessage(page, `/${address}`)
  await expectPages(page, address, layers)
}

/** How far everything on the top page is scrolled. */
const places = (page: Page) =>
  top(page).evaluate((layer) =>
    [layer, ...layer.querySelectorAll('*')].map((element) => element.scrollTop).filter(Boolean),
  )

/**
 * Turns the wheel until something on the page has moved more than 250, and returns the places it
 * ended at. As a retry turns it again, the end may differ from run to run, so tests compare with
 * the returned list and not with a number. The 0 in Math.max covers a page where nothing has moved
 * and the list is empty.
 */
async function scroll(page: Page) {
  await page.mouse.move(180, 500)
  await expect(async () => {
    await page.mouse.wheel(0, 300)
    expect(Math.max(0, ...(await places(page)))).toBeGreaterThan(250)
  }).toPass()
  await page.waitForTimeout(200) // the wheel rolls out
  return places(page)
}

test('scroll places outlast other pages and other tabs', async ({ page }) => {
  await page.goto(`/${HOME}`)
  const onHome = await scroll(page)
  await open(page, WIDGETS, 2)
  const onWidgets = await scroll(page)
  await open(page, `${ARTICLE}?id=159`, 3)
  await page.goBack()
  await expectPages(page, WIDGETS, 2)
  expect(await places(page)).toEqual(onWidgets)
  await page.goBack()
  await expectPages(page, HOME, 1)
  expect(await places(page)).toEqual(onHome)

  // Tabs stay alive beside each other. The second one makes two layers, and returning to the first
  // keeps both, whereas going back took layers away above.
  const tab = (name: string) => top(page).locator('.tab-bar').getByRole('button', { name })
  await tab('卡社').click()
  await expectPages(page, 'pages/card/index', 2)
  await tab('球星卡').click()
  await expectPages(page, HOME, 2)
  expect(await places(page)).toEqual(onHome)
})

test('back and forward of the browser, and a reload in between', async ({ page }) => {
  await page.goto(`/${HOME}`)
  await open(page, `${ARTICLE}?id=159`, 2)
  await open(page, `${ARTICLE}?id=160`, 3)
  await page.goBack()
  await expectPages(page, `${ARTICLE}?id=159`, 2)
  await page.goForward()
  await expectPages(page, `${ARTICLE}?id=160`, 3)

  await page.reload()
  // The history still holds all three entries, but only the page on top is built after a reload.
  // The earlier ones are made anew when they are gone back to, hence one layer each time.
  await expectPages(page, `${ARTICLE}?id=160`, 1)
  await top(page).getByRole('button', { name: '返回' }).click()
  await expectPages(page, `${ARTICLE}?id=159`, 1)
  await page.goBack()
  await expectPages(page, HOME, 1)
})

test('back from a link that came from outside leads to the first tab', async ({ page }) => {
  await page.goto(`/${PLAIN}`)
  // Nothing of the app lies before this page in the history, so its back button needs a goal of
  // its own.
  await top(page).getByRole('button', { name: '返回' }).click()
  await expectPages(page, HOME, 1)
})

test('a product link that was shared opens its product', async ({ page }) => {
  await page.goto('/#/pages/tear_down_card/index?product_id=1001')
  await expectPages(page, 'pages/tear_down_card/tear_down_card_details?product_id=1001', 1)
})

test('a link from outside shows no foreign site as if it were the app', async ({ page }) => {
  await page.goto(`/${PLAIN}?webSrc=https://foreign.example/`)
  await expectPages(page, HOME, 1)
})

test('a "#" link leaves the way back as it was', async ({ page }) => {
  await page.goto(`/${HOME}`)
  await open(page, `${ARTICLE}?id=159`, 2)
  await page.evaluate(() => {
    location.hash = '#part'
  })
  // Setting the hash adds an entry to the history, yet the address is expected without it. One tap
  // on back must then reach home and not the same article again.
  await expectPages(page, `${ARTICLE}?id=159`, 2)
  await top(page).getByRole('button', { name: '返回' }).click()
  await expectPages(page, HOME, 1)
})

test('a closed site is found open again by a reload', async ({ page }) => {
  // Without a status, as in the second call, the forced answer is gone and the site opens again.
  const force = (data: object) => page.request.post('/control/force', { data: { path: 'config', ...data } })
  await force({ status: 501 })
  await page.goto(`/${HOME}`)
  await expect(page.getByText('网站已关闭')).toBeVisible()
  await expect(page.locator('.page')).toHaveCount(1)
  await force({})
  await page.reload()
  await expect(top(page)).toHaveAttribute('data-route', HOME)
})

test('two quick taps open one page, and close one', async ({ page }) => {
  await page.goto(`/${HOME}`)
  await top(page).locator('.product-card').first().dblclick()
  await expect(page.locator('.page')).toHaveCount(2)
  // The count above passes as soon as the second page is there. A third one from the second tap
  // might come later, so it is counted again after a while.
  await page.waitForTimeout(600)
  await expect(page.locator('.page')).toHaveCount(2)

  await open(page, WIDGETS, 3)
  await open(page, PLAIN, 4)
  const back = top(page).getByRole('button', { name: '返回' })
  await back.hover() // it has slid in
  // The taps aim at a point 20 inside the left edge and 20 above the lower edge of the button.
  const { x, y, height } = (await back.boundingBox())!
  // From within the page, so that the taps stay quick on a busy machine: before it moves and while it slides out.
  await page.evaluate(
    async ([x, y]) => {
      // The element is looked up at each tap, so a later one hits whatever lies there by then. Of
      // the four taps, two come at once, one in the next task and one during the slide. Together
      // they may close one page: 4 layers become 3.
      const tap = () => document.elementFromPoint(x, y)?.dispatchEvent(new MouseEvent('click', { bubbles: true }))
      tap()
      tap()
      await new Promise((done) => setTimeout(done))
      tap()
      while (!document.querySelector('[class*="leave-active"]')) await new Promise(requestAnimationFrame)
      tap()
    },
    [x + 20, y + height - 20] as const,
  )
  await page.waitForTimeout(600)
  await expectPages(page, WIDGETS, 3)
})

test("an open dialog holds the phone's back, and only once", async ({ page }) => {
  await page.goto(`/${HOME}`)
  await open(page, WIDGETS, 2)
  await top(page).getByRole('button', { name: '对话框' }).click()
  const dialog = page.getByRole('dialog')
  await expect(dialog).toBeVisible()
  await page.goBack()
  await expect(dialog).toBeHidden()
  // The step back was used up by the dialog: address and layers are as before it opened.
  await expectPages(page, WIDGETS, 2)

  await top(page).getByRole('button', { name: '两个问题' }).click()
  const question = page.getByRole('alertdialog')
  await expect(question).toHaveText(/第一个问题/)
  // The second question waits for the first, and one step back answers one of them.
  await page.goBack()
  await expect(question).toHaveText(/第二个问题/)
  await page.goBack()
  await expect(question).toBeHidden()
  await expectPages(page, WIDGETS, 2)

  await top(page).getByRole('button', { name: '对话框' }).click()
  await expect(dialog).toBeVisible()
  await page.reload() // closes it, too
  await expectPages(page, WIDGETS, 1)
  // A single step must do. If the dialog closed by the reload had left its step in the history,
  // this would stay on the same page.
  await page.goBack()
  await expectPages(page, HOME, 1)

  // On the first page there is nothing to go back to: there the browser asks, as it does for the escape key.
  await page.goto(`/${WIDGETS}`)
  await top(page).getByRole('button', { name: '对话框' }).click()
  await expect(dialog).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()
})

test('going back over several pages unloads them, and an unknown page moves nothing', async ({ page }) => {
  await page.goto(`/${HOME}`)
  await open(page, WIDGETS, 2)
  // Two layers are there already, so the pages at index 0, 1 and 2 make 3, 4 and 5.
  for (const [index, address] of [PLAIN, `${ARTICLE}?id=159`, 'pages/users/user_verified/verified_error'].entries()) {
    await open(page, address, index + 3)
  }
  await tapMessage(page, '/pages/nobody/knows')
  await tapMessage(page, '/pages/home_module/subNVue/progress_bar_tools')
  // There is nothing to wait for when nothing may happen. Without the pause the count of 5 would
  // pass before a wrong page had a chance to open.
  await page.waitForTimeout(300)
  await expect(page.locator('.page')).toHaveCount(5)
  await page.evaluate(() => history.go(-3))
  await expectPages(page, WIDGETS, 2)
})

test('more pages than the browser remembers leave nothing behind a tab', async ({ page }) => {
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await page.goto(`/${HOME}`)
  // All messages are sent in one go: home and 55 pages make 56 layers, the last with page=54. That
  // is more than the browser keeps entries for, so the way back to the start can't be a plain
  // count of steps.
  await page.evaluate((route) => {
    for (let count = 0; count < 55; count++) {
      const detail = { message_type: 'intent', url: `/${route}?page=${count}` }
      dispatchEvent(new CustomEvent('lumivex:push', { detail }))
    }
  }, PLAIN)
  await expectPages(page, `${PLAIN}?page=54`, 56)
  await tapMessage(page, `/${HOME}`)
  await expectPages(page, HOME, 1)
  // The length of the history doesn't tell where one stands in it. The browser's own protocol
  // does, and index 0 means that nothing lies before the tab.
  const devtools = await page.context().newCDPSession(page)
  expect((await devtools.send('Page.getNavigationHistory')).currentIndex).toBe(0)
})

test("a page whose code can't load offers to try again", async ({ page }) => {
  await page.goto(`/${HOME}`)
  await page.route(/StartPicture/, (route) => route.abort())
  // Address and layer are there even though the code is not, so a failed page can be left like any
  // other.
  await open(page, 'pages/auth/index', 2)
  const retry = top(page).getByRole('button', { name: '点击重试' })
  await expect(retry).toBeVisible()
  await page.unroute(/StartPicture/)
  await retry.click()
  await expect(top(page).getByAltText('Lumivex')).toBeVisible()
})

test('and has it by itself once there is a network', async ({ page, complaints }) => {
  await page.goto(`/${HOME}`)
  await page.context().setOffline(true)
  await open(page, 'pages/auth/index', 2)
  await expect(top(page).getByRole('button', { name: '点击重试' })).toBeVisible()
  await page.context().setOffline(false)
  // Nobody taps the retry button here; the return of the network has to be enough.
  await expect(top(page).getByAltText('Lumivex')).toBeVisible()
  complaints.length = 0 // the browser's, about the lost network
})

for (const [reducedMotion, slides] of [
  ['no-preference', true],
  ['reduce', false],
] as const) {
  test(`pages ${slides ? 'slide in' : 'stand at once for who wants no motion'}`, async ({ page }) => {
    await page.emulateMedia({ reducedMotion })
    await page.goto(`/${HOME}`)
    await open(page, PLAIN, 2) // its code is there now
    await page.goBack()
    await expectPages(page, HOME, 1)
    // Watches up to 60 frames for a top page whose left edge lies strictly inside the window. A
    // page at rest is at 0 and doesn't count, and neither does one still wholly outside.
    const isSeenMoving = await page.evaluate(async (url) => {
      dispatchEvent(new CustomEvent('lumivex:push', { detail: { message_type: 'intent', url } }))
      for (let frame = 0; frame < 60; frame++) {
        await new Promise(requestAnimationFrame)
        const { left } = document.querySelector('.page:not(.covered)')!.getBoundingClientRect()
        if (left > 0 && left < innerWidth) return true
      }
      return false
    }, `/${PLAIN}?id=2`)
    expect(isSeenMoving).toBe(slides)
  })
}

test('thirty pages opened and closed leave nothing behind', async ({ page }) => {
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await page.goto(`/${HOME}`)
  await page.waitForLoadState('networkidle')
  const devtools = await page.context().newCDPSession(page)
  // Garbage is collected first, so that nodes that are merely not yet cleared away don't count as
  // left behind.
  const count = async () => {
    await devtools.send('HeapProfiler.collectGarbage')
    return devtools.send('Memory.getDOMCounters')
  }
  /** From within the page, where nobody waits longer than the pages need. */
  const visit = (times: number) =>
    page.evaluate(
      async ([times, ...routes]) => {
        const until = async (isSo: () => boolean) => {
          while (!isSo()) await new Promise(requestAnimationFrame)
        }
        const layers = () => document.querySelectorAll('.page').length
        for (let turn = 0; turn < times; turn++) {
          // Even turns open the plain page and odd ones the widgets. The number in the query makes
          // each address differ from the one before.
          const url = `/${routes[turn % 2]}?turn=${turn}`
          dispatchEvent(new CustomEvent('lumivex:push', { detail: { message_type: 'intent', url } }))
          // Goes back only when the page has finished loading, so that whole pages are built and
          // torn down and not just their placeholders.
          await until(() => layers() === 2 && !document.querySelector('.page-loading'))
          history.back()
          await until(() => layers() === 1)
        }
      },
      [times, PLAIN, WIDGETS] as const,
    )
  await visit(4) // what is made once is there now
  const before = await count()
  await visit(30)
  // Allows a tenth more than after the first visits: from 2000 nodes, up to 2200. Pages that
  // stayed in memory would add up over 30 visits, while small changes pass. It retries because
  // some things are let go a little later.
  await expect(async () => {
    const after = await count()
    expect(after.nodes).toBeLessThan(before.nodes * 1.1)
    expect(after.jsEventListeners).toBeLessThan(before.jsEventListeners * 1.1)
  }).toPass({ timeout: 10_000 })
})
