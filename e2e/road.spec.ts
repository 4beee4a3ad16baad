/*
 * Walks one purchase from the home tab through login, team choice, address and payment to the
 * revealed keys, then checks the result on the server and in a second page. The steps build on
 * each other and share the page, and the stock read before the purchase is compared at the very
 * end. Gestures go through drag, which sends real touch events, and where the app may take either
 * of two ways the test reads the current route and follows. It runs with newer browser functions
 * removed, so a use of one without a fallback can surface as a complaint.
 */
import type { Page } from '@playwright/test'
import { expect, payOutside, stateOf, test, top } from './world'

interface Order {
  uid: number
  state: string
  product_id: number
}

/** Leaves what web views knew in 2021. */
function takeNewerFunctions() {
  // The list has to stay inside the function: Playwright sends the function's source to the
  // browser, where names from this module don't exist.
  const newer: [object, string[]][] = [
    [Object, ['hasOwn', 'groupBy']],
    [Array, ['fromAsync']],
    [Array.prototype, ['findLast', 'findLastIndex', 'toSorted', 'toReversed', 'toSpliced', 'with']],
    [AbortSignal, ['any', 'timeout']],
    [Promise, ['try', 'withResolvers']],
    [URL, ['canParse', 'parse']],
    [Set.prototype, ['union', 'intersection', 'difference', 'isSubsetOf']],
    [CanvasRenderingContext2D.prototype, ['roundRect']],
    [HTMLElement.prototype, ['inert', 'showPopover']],
    [window, ['structuredClone', 'navigation', 'Iterator', 'scheduler']],
  ]
  // Reflect.deleteProperty returns false where a property can't be removed, while a strict-mode
  // delete would throw and stop the loop halfway.
  for (const [owner, names] of newer) for (const name of names) Reflect.deleteProperty(owner, name)
}

/** The road that earns the money, walked with a finger by somebody who has never been here, on an old phone. */
test('from the home tab to a revealed card key', async ({ page, context, complaints }) => {
  // Set on the context and before the first load, so it also covers the second page opened at the
  // end.
  await context.addInitScript(takeNewerFunctions)
  await page.goto('/')
  await expect(page.locator('.product-card').first()).toBeVisible()

  await test.step('swipe, sort and refresh', async () => {
    await swipe(page, -250)
    await expect(page.locator('.home-strip [aria-current]')).toHaveText('搓卡密')
    // The swipe moved to the second tab, whose slide has index 1.
    const list = page.locator('.van-swipe-item').nth(1)
    await expect(list.locator('.product-card').first()).toBeVisible()
    const sorted = page.waitForResponse((reply) => reply.url().includes('queryType=price&sortType=asc'))
    await list.getByRole('button', { name: '价格' }).click()
    await sorted
    await expect(page.locator('.note')).toHaveCount(0)
    // Created only after the sort has been answered, so that reply can't be taken for the refresh.
    const refreshed = page.waitForResponse((reply) => reply.url().includes('getIndexProductList'))
    await pull(page)
    await refreshed
  })

  // Declared outside the steps because the last one compares with it: 2 teams bought must leave
  // left - 2.
  let left = 0
  await test.step('open a break and be asked to log in', async () => {
    await page.locator('.van-swipe-item').nth(1).locator('.product-card', { hasText: '选队模式' }).first().click()
    await expect(top(page)).toHaveAttribute('data-route', /tear_down_card_details/)
    await expect(top(page).getByRole('button', { name: '立即购买' })).toBeVisible()
    left = await stockOf(page)
    await top(page).getByRole('button', { name: '立即购买' }).click()
    await expect(top(page)).toHaveAttribute('data-route', /login/)
  })

  await test.step('log in by SMS and come back to the break', async () => {
    await top(page).getByPlaceholder('输入手机号码').fill('13712345678')
    await top(page).getByRole('checkbox').click()
    await top(page).getByRole('button', { name: '获取验证码' }).click()
    await top(page).getByPlaceholder('请输入验证码').fill('1234')
    await top(page).getByRole('button', { name: '登录', exact: true }).click()
    await expect(top(page)).toHaveAttribute('data-route', /tear_down_card_details/)
  })

  await test.step('choose two teams', async () => {
    await top(page).getByRole('button', { name: '立即购买' }).click()
    // Tiles marked gone are skipped, as they can't be bought.
    const teams = top(page).locator('.team-tile:not(.gone) .team-face')
    await expect(teams.first()).toBeVisible()
    await teams.nth(0).click()
    await teams.nth(1).click()
    await top(page).locator('.popup').getByRole('button', { name: '去支付' }).click()
  })

  await test.step('add an address', async () => {
    await expect(top(page)).toHaveAttribute('data-route', /user_address_list|tear_down_card_order/)
    // getAttribute reads the route once without retrying, so the expectation above has to settle
    // on one of the two screens first. From the order screen the address list still has to be
    // opened.
    if (/tear_down_card_order/.test((await top(page).getAttribute('data-route')) ?? '')) {
      await top(page).getByText('请选择收货地址').click()
    }
    await top(page).getByRole('button', { name: '添加新地址' }).click()
    await top(page).getByPlaceholder('请输入姓名').fill('李雷')
    await top(page).getByPlaceholder('请输入联系电话').fill('13712345678')
    await top(page).getByText('所在地区').click()
    // Confirms the region the picker starts on, as the test doesn't depend on which one it is.
    await top(page).locator('.van-picker__confirm').click()
    await top(page).getByPlaceholder('请填写具体地址').fill('朝阳路 1 号')
    await top(page).getByRole('button', { name: '立即保存' }).click()
    await expect(top(page)).toHaveAttribute('data-route', /user_address_list/)
    await top(page).locator('.address').first().click()
  })

  await test.step('pay outside', async () => {
    // Choosing an address may lead back to the break, where the popup has to be confirmed again
    // before the order screen appears.
    if (/details/.test((await top(page).getAttribute('data-route')) ?? '')) {
      await top(page).locator('.popup').getByRole('button', { name: '去支付' }).click()
    }
    await expect(top(page)).toHaveAttribute('data-route', /tear_down_card_order/)
    await expect(top(page).getByText('李雷')).toBeVisible()
    await expect(top(page).locator('.order-total')).toContainText(/\d/)
    await top(page).locator('.order-notes').getByRole('checkbox').nth(1).click()
    await top(page).getByRole('button', { name: '去支付' }).click()
    await top(page).getByRole('radio', { name: '支付宝' }).first().click()
    await payOutside(page, top(page).getByRole('button', { name: '立即支付' }), '已支付')
    await page.getByRole('button', { name: '确定' }).click()
    await expect(top(page)).toHaveAttribute('data-route', /box_new_open_card/, { timeout: 20_000 })
  })

  await test.step('turn over the keys, one and then all', async () => {
    await expect(top(page).getByText('点击卡片解锁卡密')).toBeVisible()
    await top(page).locator('.peek-slide.centre').click()
    await expect(top(page).locator('.key-card.open').first()).toBeVisible()
    await top(page).getByRole('button', { name: '全部开启' }).dblclick() // the second tap meets "我的卡密"
    const skip = top(page).getByRole('button', { name: /跳过翻卡|查看全部/ })
    const grid = page.locator('[data-route*="open_card_grid_list"]')
    // The film may still be running or may already have given way to the grid, so either will do.
    // first() avoids a strict-mode error should both match at once.
    await expect(skip.or(grid).first()).toBeVisible({ timeout: 10_000 })
    if (await skip.isVisible()) await skip.click()
    await expect(top(page)).toHaveAttribute('data-route', /open_card_grid_list/)
    await expect(top(page).locator('.reveal-area button').first()).toBeVisible()
  })

  await test.step('the server and a second person know of it', async () => {
    const [order] = Object.values(await stateOf<Record<string, Order>>(page, 'orders'))
    expect(order).toMatchObject({ state: 'paid' })
    const other = await context.newPage()
    await other.goto(`/pages/tear_down_card/tear_down_card_details?product_id=${order!.product_id}`)
    expect(await stockOf(other)).toBe(left - 2)
    // Attached is enough, as the notice of the purchase may be in the page without being in view.
    await expect(
      top(other)
        .getByText(/刚刚|1分钟前/)
        .first(),
    ).toBeAttached({ timeout: 6000 })
    await other.close()
  })
  expect(complaints).toEqual([])
})

async function stockOf(page: Page): Promise<number> {
  const stock = top(page)
    .getByText(/余\d+\/共/)
    .first()
  await expect(stock).toBeVisible()
  // The text reads like 余12/共30, and the first run of digits is what remains, here 12. The
  // visibility check above waits for the text to exist, so the match isn't null.
  return Number((await stock.innerText()).match(/\d+/)![0])
}

/**
 * A negative distance goes left: -250 moves the finger from x = 330 to 80 at a constant height.
 */
async function swipe(page: Page, by: number) {
  await drag(page, [330, 450], [330 + by, 450])
}
const pull = (page: Page) => drag(page, [180, 300], [180, 560])

/**
 * Sends touches through the DevTools protocol, which only Chromium offers. The finger goes down,
 * moves in a straight line and lifts, and each point is the start plus a part of the distance.
 */
async function drag(page: Page, [x, y]: [number, number], [toX, toY]: [number, number]) {
  const touch = await page.context().newCDPSession(page)
  const point = (part: number) => [{ x: x + (toX - x) * part, y: y + (toY - y) * part }]
  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: point(0) })
  // Adding 0.1 ten times gives slightly less than 1 in floating point, so the tenth move still
  // runs and ends practically at the target. With 16 ms after each move the drag takes at least
  // 160 ms.
  for (let part = 0.1; part <= 1; part += 0.1) {
    await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: point(part) })
    await page.waitForTimeout(16)
  }
  // A touchEnd must carry no points, as the list names the fingers still on the screen.
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
}
