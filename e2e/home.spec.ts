/*
 * Drives the home page, the merchandise lists, the price search and the start-up popups in a
 * browser and checks what a user sees while answers are late, missing or changed. The tests decide
 * the order of events themselves: they hold, abort or rewrite requests, let them go one by one and
 * measure the page in between. Positions are compared as plain numbers, so a shift of one pixel
 * fails. Where something must not happen, a test first waits for a real event or a short while,
 * since an absence would be confirmed at once.
 */
import type { Page } from '@playwright/test'
import { ask, comeBack, expect, loggedIn, test, top } from './world'

/** Such requests wait until the returned function is called. */
async function hold(page: Page, url: string | RegExp) {
  // The promise runs its function at once, so by the time this is returned it is the one that
  // opens the gate. The empty function merely gives the variable a value until then.
  let letGo = () => {}
  const gate = new Promise<void>((done) => {
    letGo = done
  })
  // The gate stays open once opened, so later requests for the same address pass without a wait.
  // If the returned function is not called, they hang for the rest of the test.
  await page.route(url, async (route) => {
    await gate
    await route.continue()
  })
  return letGo
}

test('a turned phone shows one list at a time, also to who wants no motion', async ({ page }) => {
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await page.goto('/')
  await expect(page.locator('.product-card').first()).toBeVisible()
  // The size changes after the cards have come, so this tests a running page that is turned and
  // not one that starts wide. An item as wide as the screen, 430px, leaves no room for its
  // neighbour.
  await page.setViewportSize({ width: 430, height: 375 })
  await expect(page.locator('.home-pages .van-swipe-item').first()).toHaveCSS('width', '430px')
})

test('nothing moves while home loads; the next start has its cards at once, and only for the same user', async ({
  page,
}) => {
  await loggedIn(page)
  const bringCards = await hold(page, '**/originalBoxList*')
  const bringLives = await hold(page, '**/live/homeLst*')
  // An element that isn't visible has no box, and the test then fails here instead of comparing
  // nothing.
  const place = async (what: string) => (await page.locator(what).first().boundingBox())!.y
  const card = page.locator('.product-card').first()
  await page.goto('/')
  await expect(page.locator('.product-ghosts')).toBeVisible()
  // Both answers are still held, so this is where the placeholders put the first card. Cards and
  // lives are then let in one after the other, and neither may change that number.
  const held = await place('.product-ghosts i')
  bringCards()
  await expect(card).toBeVisible()
  expect(await place('.product-card')).toBe(held)
  bringLives()
  await expect(page.locator('.live-row button').first()).toBeVisible()
  expect(await place('.product-card')).toBe(held)

  // The page writes this in its own time. A reload before it is there would find no cards to start
  // with.
  await expect.poll(() => page.evaluate(() => localStorage.getItem('home_cards'))).toBeTruthy()
  const name = (await card.getByRole('heading').textContent())!
  // Playwright asks the route that was added last, so this one replaces the hold above. It renames
  // the first card, by which the fresh answer can be told from the kept one.
  await page.route('**/originalBoxList*', async (route) => {
    const reply = await route.fetch()
    // There is one group in the pattern, so $11 means group 1 followed by the digit 1:
    // "is_live":"0" becomes "is_live":"1", with or without the quote.
    const body = (await reply.text()).replaceAll(name, '刚刚改名').replaceAll(/("is_live":"?)0/g, '$11')
    await route.fulfill({ response: reply, body })
  })
  await ask(page, '/control/force', { path: 'store/live/homeLst', status: 200, data: { list: [] } })
  await page.reload()
  await expect(card).toContainText('刚刚改名')
  await expect(page.locator('.live-strip')).toBeHidden()

  // Nobody lets these two go, so whatever the next start shows must come from what the phone has
  // kept.
  await hold(page, '**/originalBoxList*')
  await hold(page, '**/live/homeLst*')
  await page.reload()
  await expect(card).toBeVisible()
  await expect(page.locator('.live-strip'), 'no room is held for what wasn’t there').toBeHidden()
  // The last answer said is_live 1 for its cards. A live room has productId in its address, which
  // the pattern below doesn't match, so a kept card must not lead straight into one.
  await card.click()
  await expect(page, 'a live may have ended since').toHaveURL(/product_id=/)
  // The kept cards themselves stay in the storage, but the user they belong to is gone. As the
  // request is still held, placeholders are the right thing to see, and a card would be someone
  // else's.
  await page.evaluate(() => {
    for (const key of ['UID', 'LOGIN_STATUS_TOKEN']) localStorage.removeItem(`cache:${key}`)
  })
  await page.goto('/')
  await expect(page.locator('.product-ghosts')).toBeVisible()
  await expect(card).toBeHidden()
})

// In each row: the name for the title, the address, a part of the request for what stands above
// the list, a part of the one for the list, the placeholder and the real row that takes its place.
for (const [name, address, head, rows, ghost, row] of [
  [
    'a shop',
    '/pages/tear_down_card/tear_down_card_shop?mer_id=101',
    'openCardShop?',
    'openCardShopProduct?',
    '.product-ghosts i',
    '.product-card',
  ],
  ['the fleet', '/pages/motorcade/index', 'common/home?', 'smallTeamList', '.product-ghosts i', '.product-card'],
  ['hot goods', '/pages/columnGoods/HotNewGoods/index', 'common/mall?', 'hotList?', '.ghost-rows i', '.priced-goods'],
] as const) {
  test(`what comes above the list of ${name} never pushes it down`, async ({ page }) => {
    // A plain comparison, in which the question mark counts as itself: "openCardShop?" doesn't
    // also catch "openCardShopProduct?".
    await page.route(
      (url) => url.href.includes(head),
      async (route) => {
        // The upper part arrives well after the page has begun, so room that was not kept for it
        // would show as a shift.
        await new Promise((done) => setTimeout(done, 400))
        await route.continue()
      },
    )
    // Unescaped, the question mark would make the letter before it optional. Replacing the first
    // one is enough, as no entry has two.
    const bringRows = await hold(page, new RegExp(rows.replace('?', '\\?')))
    const place = async (what: string) => (await top(page).locator(what).first().boundingBox())!.y
    await page.goto(address)
    await top(page).locator(ghost).first().waitFor()
    const held = await place(ghost)
    bringRows()
    await top(page).locator(row).first().waitFor()
    expect(await place(row)).toBe(held)
  })
}

test('the bag lies over no title and no price, whichever list is beneath it', async ({ page }) => {
  await page.setViewportSize({ width: 375, height: 640 })
  await page.goto('/')
  const bag = page.locator('.pet-bubble')
  await expect(bag).toBeVisible()
  for (const category of ['福盒', '小车队', '资讯']) {
    await top(page).getByRole('button', { name: category, exact: true }).first().tap()
    // After a tap the lists may still slide or load, so the whole measurement is repeated until it
    // holds.
    await expect(async () => {
      // One call reads the bag and the texts at the same moment. Separate calls could compare
      // boxes from before and after a movement.
      const covered = await bag.evaluate((it) => {
        const [{ top, bottom, left }, list] = [
          it.getBoundingClientRect(),
          document.querySelectorAll('h3, .price, .ellipsis-2'),
        ]
        // Lists beside the current one are in the document too. On a screen 375 wide, a title that
        // starts at 390 is left out; one further down the page still counts.
        const inSight = [...list]
          .map((words) => words.getBoundingClientRect())
          .filter((box) => box.height && box.left < innerWidth && box.right > 0)
        // The right edge of the bag isn't compared. With a bag from 300 rightwards and 500 to 560
        // down, a title that ends at 290 is clear, and one that ends at 310 with its top at 550 is
        // covered.
        return {
          words: inSight.length,
          beneath: inSight.filter((box) => box.right > left && box.top < bottom && box.bottom > top).length,
        }
      })
      expect(covered).toEqual({ words: expect.any(Number), beneath: 0 })
      // Without this an empty list would pass, having nothing that could be covered.
      expect(covered.words).toBeGreaterThan(3)
    }).toPass()
  }
})

test('what failed to load loads by itself, and the newest price question wins', async ({ page }) => {
  const shop = /openCardShop\?/
  await page.route('**/originalBoxList*', (route) => route.abort())
  await page.goto('/')
  await expect(page.locator('.pet-bubble'), 'it waits for the cards no longer').toBeVisible({ timeout: 20_000 })

  await loggedIn(page)
  await page.route(shop, (route) => route.abort())
  await page.goto('/pages/tear_down_card/tear_down_card_shop?mer_id=101')
  await expect(top(page).getByRole('button', { name: '重试' }).first()).toBeVisible({ timeout: 20_000 })
  await page.unroute(shop)
  // Going offline and back makes the browser tell the page that the network has returned. That
  // alone must load the shop, for the test doesn't tap the retry button.
  await page.context().setOffline(true)
  await page.context().setOffline(false)
  await expect(top(page).getByRole('button', { name: '+关注' })).toBeVisible()

  // The pattern wants the ampersand right after the equals sign, so it holds the question without
  // a search word and lets the one with a word through.
  const answerFirst = await hold(page, /searchCardPrice\?searchKey=&/)
  await page.goto('/pages/home_module/inquiry_price')
  const field = top(page).getByPlaceholder('搜索卡片名称')
  await field.fill('签字卡')
  await field.press('Enter')
  const records = top(page).locator('.price-record')
  await expect(records.first()).toContainText('签字卡')
  // The wait begins before the answer is let go, or the answer could slip by unseen.
  const late = page.waitForResponse(/searchCardPrice\?searchKey=&/)
  answerFirst()
  await late
  // The page gets time to draw the late answer, if it wrongly would; the count below is zero
  // already.
  await page.waitForTimeout(300)
  await expect(records.filter({ hasNotText: '签字卡' })).toHaveCount(0)
})

test('a category that failed loads when one comes back; a copied passphrase leads to its break', async ({ page }) => {
  let fails = true
  let asked = 0
  // The route stays for the whole test and looks at the flag on each request, so turning the flag
  // is enough to repair the list.
  await page.route('**/getIndexProductList*', (route) => {
    asked++
    return fails ? route.abort() : route.continue()
  })
  await page.goto('/')
  const category = (name: string) => page.locator('.home-strip').getByRole('button', { name })
  await category('搓卡密').click()
  await expect(page.getByText('加载失败')).toBeVisible()
  const before = asked
  await category('原盒').click()
  await page.waitForTimeout(500)
  expect(asked, 'a failed list waits for the user').toBe(before)
  fails = false
  await category('搓卡密').click()
  await expect(page.locator('.van-swipe-item:nth-child(2) .product-card').first()).toBeVisible()

  const [product] = await ask<{ product_id: number }[]>(page, '/api/store/product/openCardLst?page=1&limit=1')
  const words = `看看这个 #${product!.product_id}# 复制整段打开Lumivex`
  await page.evaluate((text) => navigator.clipboard.writeText(text), words)
  await page.reload()
  await expect(page.getByText('识别到商品口令')).toBeVisible()
  await page.getByRole('button', { name: '查看详情' }).click()
  // The end of the address is part of the pattern, so product 101 would not be taken for 1011.
  await expect(page).toHaveURL(new RegExp(`product_id=${product!.product_id}$`))
})

test('a finger reaches every merchant of the live strip, and still pulls the categories elsewhere', async ({
  page,
}) => {
  await page.goto('/')
  const merchants = page.locator('.live-row button')
  await expect(page.locator('.product-card').first()).toBeVisible()
  // Playwright's own touchscreen can tap but not drag, so the touches go through the protocol of
  // Chromium.
  const finger = await page.context().newCDPSession(page)
  const swipeLeft = async (y: number) => {
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
      finger.send('Input.dispatchTouchEvent', { type, touchPoints })
    await touch('touchStart', { x: 340, y })
    // Fifteen steps of 20 pixels, from 320 down to 40. One big jump would not resemble a finger
    // that the page can follow.
    for (let x = 320; x >= 40; x -= 20) await touch('touchMove', { x, y })
    await touch('touchEnd')
  }
  const { y, height } = (await merchants.first().boundingBox())!
  for (let times = 0; times < 2; times++) await swipeLeft(y + height / 2)
  await expect(merchants.last()).toBeInViewport({ ratio: 0.9 })
  // The same swipes that moved the strip must not have turned the category beneath it.
  await expect(page.getByRole('button', { name: '原盒' })).toHaveAttribute('aria-current', 'true')

  await swipeLeft(480)
  await expect(page.locator('.van-swipe-item:nth-child(2) .product-card').first()).toBeInViewport()
})

test('start-up popups come one at a time; a code copied meanwhile is next; none comes twice', async ({ page }) => {
  const phone = '13800000000'
  await loggedIn(page, phone)
  await ask(page, '/control/package', { phone, package_id: 62 })
  await ask(page, '/control/notice', { phone, kind: 'coupon' })
  const popover = {
    id: 7,
    popover_page: 1,
    popover_image: '/img/card/a.svg',
    popover_title: '新人礼',
    pop_frequency: 1,
  }
  await ask(page, '/control/set', { place: 'popovers', value: [popover] })
  // This runs before the page's scripts at each load, and fills the entry just when it is missing,
  // so what the app has written itself survives. The value is JSON within JSON, as a text inside
  // an object.
  await page.addInitScript(
    (kept) => {
      localStorage['cache:popupDataList'] ??= JSON.stringify({ value: JSON.stringify(kept) })
    },
    [popover],
  )
  let bringPopovers = () => {}
  await page.route('**/popover/lst', async (route) => {
    // Each request gets a gate of its own, and the function opens the one of the latest request.
    await new Promise<void>((done) => {
      bringPopovers = done
    })
    await route.continue()
  })
  await page.goto('/')

  // Two dialogs at once would make this locator ambiguous and fail the text checks, which is how
  // they show that popups come singly.
  const popup = page.getByRole('dialog')
  const press = (name: string) => popup.getByRole('button', { name, exact: true }).click()
  await expect(popup).toContainText('恭喜获得新的优惠礼包')
  await press('下次再看')
  await expect(popup).toContainText('获得优惠券')
  await page.evaluate(() => navigator.clipboard.writeText('YHQ4567890123456'))
  await comeBack(page)
  // A single space tells that the page has taken the code and emptied the clipboard. Closing the
  // popup earlier could let the next one come before the code is known.
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe(' ')
  await expect(page.locator('.popup-enter-active')).toHaveCount(0) // until then it takes no tap
  await page.mouse.click(180, 20)
  await expect(popup).toContainText('识别到优惠券码')
  await press('取消')
  // The answer of the server is still held, so this one comes from the kept list. The same popover
  // then arrives again while it is open, and must not be shown a second time.
  await expect(popup.getByRole('button', { name: '新人礼' })).toBeVisible()
  const late = page.waitForResponse('**/popover/lst')
  bringPopovers()
  await late
  await press('关闭')
  await page.waitForTimeout(800)
  await expect(popup).toHaveCount(0)
})
