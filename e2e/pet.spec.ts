/*
 * Plays through the blessing screen and the gold exchange against prepared server answers. Draws,
 * payment channels and failures are set through /control calls before the page asks for them, and
 * the results are then read from the screen, the orders or the warehouse. The tests tell apart
 * what the server did from what the page was told, so a refused blessing and a lost reply have
 * opposite outcomes.
 */
import { ask, expect, loggedIn, payOutside, stateOf, test, top } from './world'

const BOX = '/pages/prayingPet/praying_pet'

test('a free blessing, a paid one, and the squad floats over other pages', async ({ page }) => {
  await loggedIn(page)
  // The draws come in this order: the free blessing shows the first name, the paid one the second.
  await ask(page, '/control/pet', { next: ['荷塘蛙', '金焰狮王'] })
  // Points are put at place 0, so radio 0 below is points and radio 1 is the money channel that
  // has to be preselected.
  await ask(page, '/control/set', { place: 'payChannels.0', value: { name: '积分支付', value: 'jifen' } })
  await page.goto('/')
  await top(page).getByRole('button', { name: '召唤助威团' }).click()
  await top(page)
    .getByRole('button', { name: /免费祈福/ })
    .click()
  await expect(top(page).getByRole('heading', { name: '荷塘蛙' })).toBeVisible()
  await top(page).getByRole('button', { name: '再来一发' }).click()

  await top(page)
    .getByRole('button', { name: /召唤助威团.*元\/次/ })
    .click()
  const channels = top(page).getByRole('radio')
  await expect(channels.nth(1)).toBeChecked() // points are never taken by themselves
  await channels.nth(0).click()
  await expect(top(page).getByText('990积分')).toBeVisible()
  await channels.nth(1).click()
  await payOutside(page, top(page).getByRole('button', { name: '立即支付' }), '已支付')
  await page.getByRole('button', { name: '确定' }).click()
  await expect(top(page).getByRole('heading', { name: '金焰狮王' })).toBeVisible({ timeout: 15_000 })
  await top(page).getByRole('button', { name: '查看图鉴' }).click()
  await expect(top(page).getByText('2/14')).toBeVisible()
  // Two blessings but one order, because the free one makes none.
  expect(Object.keys(await stateOf<object>(page, 'orders'))).toHaveLength(1)

  await page.goto('/pages/coupon_center/coupon_center')
  const bubble = top(page).getByRole('button', { name: '助威团 金焰狮王' })
  await bubble.hover()
  await page.mouse.down()
  await page.mouse.move(200, 320)
  // The drag ends left of the middle in small steps, and the bubble then has to settle at the
  // edge, x = 0. The position is polled as it may still be moving.
  await page.mouse.move(90, 330, { steps: 3 })
  await page.mouse.up()
  const left = async () => (await bubble.boundingBox())!.x
  await expect.poll(left).toBe(0)
  // A full page load, so the bubble's place must have been kept outside the page's memory.
  await page.goto('/pages/reward/reward?product_id=3501')
  await expect.poll(left).toBe(0)
  await bubble.click()
  await expect(top(page)).toHaveAttribute('data-route', /praying_pet/)
})

test('a free blessing that failed shows no squad; one whose reply was lost does', async ({ page, complaints }) => {
  await loggedIn(page)
  const path = 'store/blessPet/firstFreeOpen'
  await ask(page, '/control/force', { path, status: 400, message: '福袋正在补货', times: 1 })
  await page.goto(BOX)
  const free = top(page).getByRole('button', { name: /免费祈福/ })
  await free.click()
  await expect(page.getByText('福袋正在补货')).toBeVisible()
  // An absence can't be waited for: a count of 0 would pass at once, before a dialog had time to
  // open.
  await page.waitForTimeout(2000) // as long as an opening takes
  await expect(top(page).getByRole('dialog')).toHaveCount(0)

  await page.route(
    `**/${path}`,
    async (route) => {
      await route.fetch()
      await route.abort()
    },
    { times: 1 },
  )
  await free.click()
  await expect(top(page).getByText('恭喜获得助威团')).toBeVisible()
  // Emptied in place, since a new array assigned here wouldn't reach another holder of this one.
  complaints.splice(0) // of the reply that was lost
})

test('gold pieces become gold in the warehouse', async ({ page }) => {
  await loggedIn(page)
  await page.goto('/pages/users/digTreasure/taskGoldYield')
  await top(page).getByRole('button', { name: '兑换', exact: true }).click()
  // Both taps land on the same button, yet only one exchange may follow: a single -12 entry and 20
  // pieces left, where a second exchange would have left 8.
  await top(page).getByRole('listitem').filter({ hasText: '足金转运珠' }).getByRole('button').dblclick()
  await expect(page.getByText('黄金已兑换成功，请前往仓库查看')).toBeVisible()
  await top(page).getByRole('button', { name: '关闭' }).click()
  await expect(top(page).getByText('累积黄金碎片 20')).toBeVisible()
  await top(page).getByRole('tab', { name: '兑换记录' }).click()
  await expect(top(page).getByText('-12', { exact: true })).toHaveCount(1)
  await page.goto('/pages/users/warehouse/warehouse?pageType=1')
  await expect(top(page).getByText('足金转运珠 0.1g')).toBeVisible()
})
