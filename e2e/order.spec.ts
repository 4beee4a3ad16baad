/*
 * Tests the order page of a break: leaving it, paying without the needed tick, and entering it
 * through an earned share. Products are picked from the server state by their properties, not by
 * fixed ids, and the page is opened by address with the ids that the API returned. The server
 * state also tells whether boxes are still held, which the screen alone wouldn't prove.
 */
import { ask, expect, loggedIn, openOrderPage, stateOf, test, top } from './world'

interface Break {
  product_id: number
  status: number
  way: string
  asks?: string
  limit?: object
  inviteGoal?: number
  keys: { sale: number; box: number }[]
}

test('leaving by the title bar asks first, and lets the chosen boxes go', async ({ page }) => {
  const { token } = await loggedIn(page)
  const breaks = Object.values(await stateOf<Record<string, Break>>(page, 'breaks.products'))
  const { product_id, keys } = breaks.find((one) => one.way === 'boxes' && one.status === 1 && !one.asks && !one.limit)!
  const sold = keys.filter(({ sale }) => sale).map(({ box }) => box)
  // Boxes count from 1 to the number of keys, and the lowest unsold one is taken: with 1, 2 and 4
  // sold this gives [3].
  const select_number = [keys.map((_, index) => index + 1).find((box) => !sold.includes(box))!]
  const choice = { cart_num: 1, is_new: 1, product_id, product_type: 9, select_number }
  const { cart_id } = await ask<{ cart_id: number }>(page, '/api/user/cart/create', choice, token)
  // Asks the server anew at each call, so the same check serves before and after leaving.
  const isHeld = async () => (await stateOf<{ heldUntil: number }>(page, `carts.${cart_id}`)).heldUntil > 0

  const query = `product_id=${product_id}&cart_id=${cart_id}&is_random_box=1&param=${JSON.stringify(select_number)}`
  await page.goto(`/pages/tear_down_card/tear_down_card_order?${query}`)
  await expect(top(page).locator('.order-total')).toContainText(/\d/)
  const back = top(page).locator('.title-bar-back')
  await back.click()
  await page.getByRole('button', { name: '继续支付' }).click()
  await expect(top(page)).toHaveAttribute('data-route', /tear_down_card_order/)
  expect(await isHeld()).toBe(true)

  await back.click()
  await page.getByRole('alertdialog').getByRole('button', { name: '返回' }).click()
  await expect(top(page)).toHaveAttribute('data-route', /home/)
  // Read once and not polled: the boxes must be free by the time home is on top.
  expect(await isHeld()).toBe(false)
})

test('the pay button brings the missing tick out from behind it', async ({ page }) => {
  await page.setViewportSize({ width: 320, height: 568 })
  await openOrderPage(page)
  await expect(top(page).locator('.order-total')).toContainText(/\d/)
  const tick = top(page).locator('.order-notes').getByRole('checkbox').nth(1)
  const bar = top(page).locator('.order-bar')
  // The gap between the lower edge of the tick and the upper edge of the bar. A tick at 500 with a
  // height of 20 and a bar at 480 give −40: it is hidden.
  const room = async () => {
    const [{ y, height }, { y: end }] = [(await tick.boundingBox())!, (await bar.boundingBox())!]
    return end - y - height
  }
  // Without this the test would prove nothing, as a tick in plain view needs no bringing out.
  expect(await room()).toBeLessThan(0)
  await bar.getByRole('button', { name: '去支付' }).click()
  await expect.poll(room).toBeGreaterThan(0)
})

test('a share that a friend has earned leads straight to its order, and costs nothing', async ({ page }) => {
  const { token } = await loggedIn(page)
  const breaks = Object.values(await stateOf<Record<string, Break>>(page, 'breaks.products'))
  const { product_id } = breaks.find(({ inviteGoal }) => inviteGoal)!
  const path = `/api/store/product/openCardDetail/${product_id}?cart_id=0`
  const { fission } = await ask<{ fission: { id: number; surplus_reward_num: number } }>(page, path, undefined, token)
  await page.goto(
    `/pages/tear_down_card/tear_down_card_details?product_id=${product_id}&activity_id=${fission.id}&from=ap`,
  )
  // Nothing was tapped since the details were opened; the page has to move on by itself.
  await expect(top(page)).toHaveAttribute('data-route', /tear_down_card_order/)
  await expect(top(page).locator('.order-bar')).toContainText('￥0')
  await top(page).locator('.order-notes').getByRole('checkbox').nth(1).click()
  await top(page).getByRole('button', { name: '搓卡' }).click()
  await expect(top(page)).toHaveAttribute('data-route', /box_new_open_card/)
  await expect(top(page).getByText(`/${fission.surplus_reward_num}`)).toBeVisible()
})
