/*
 * Drives the payment of an order in a browser and disturbs it on purpose, with slow or lost
 * replies, reloads, cancelled or late payments and a blocked checkout page. openOrder leaves the
 * page one tap short of creating the order; the tests then tap on and compare the screen with the
 * records that orders reads. A fault has to be set before the tap that sends the request it should
 * hit.
 */
import type { Page } from '@playwright/test'
import { ask, expect, openOrderPage, payOutside, stateOf, test, top } from './world'

interface Order {
  group_order_id: number
  state: string
  pay: number
}
/**
 * The records come as an object, so only its values are kept. Tests take the first entry as
 * theirs, which is unambiguous only while a test makes a single order.
 */
const orders = async (page: Page) => Object.values(await stateOf<Record<string, Order>>(page, 'orders'))

/** Opens an order page and chooses how to pay. */
async function openOrder(page: Page) {
  const product_id = await openOrderPage(page)
  // Retries until the total holds a digit, so the taps below come after the price has been filled
  // in.
  await expect(page.locator('.order-total')).toContainText(/\d/)
  await page.locator('.order-notes').getByRole('checkbox').nth(1).click()
  await page.getByRole('button', { name: '去支付' }).click()
  await page.getByRole('radio', { name: '支付宝' }).first().click()
  return product_id
}

test('five taps, a slow reply and a reload make one order, which is found again', async ({ page, context }) => {
  await openOrder(page)
  await ask(page, '/control/force', { path: 'order/create', delay: 800, times: 1 })
  // The wait starts before the taps, because a page event that fires earlier than the wait is
  // missed.
  const checkout = context.waitForEvent('page')
  // Raw coordinates are used because locator.click waits for a button to be enabled and uncovered,
  // so later taps might never land while the first request is pending.
  const { x, y } = (await page.getByRole('button', { name: '立即支付' }).boundingBox())!
  for (let tap = 0; tap < 5; tap++) await page.mouse.click(x + 30, y + 10)
  await (await checkout).close()
  expect(await orders(page)).toHaveLength(1)

  await page.reload()
  await expect(page.getByText(/剩余付款时间/)).toBeVisible()
  const [order] = await orders(page)
  await ask(page, '/control/pay', { order_id: order!.group_order_id })
  await page.reload()
  await expect(top(page)).toHaveAttribute('data-route', /box_new_open_card/)
  expect(await orders(page)).toMatchObject([{ state: 'paid' }])
})

test('a link that claims a payment reveals nothing', async ({ page }) => {
  const product_id = await openOrder(page)
  await payOutside(page, page.getByRole('button', { name: '立即支付' }))
  const [order] = await orders(page)
  // The query names an existing order and adds pay_type=1, yet the order is still unpaid, so the
  // page has to go by the order's state and not by its own address.
  const query = `num=1&product_id=${product_id}&order_id=${order!.group_order_id}&pay_type=1&form=1`
  await page.goto(`/pages/tear_down_card/my_open_card/box_new_open_card?${query}`)
  await expect(page.getByText('订单待支付')).toBeVisible()
  // Checked only after the waiting text has appeared; on a page that is still loading, a count of
  // 0 would prove nothing.
  await expect(page.locator('.key-card')).toHaveCount(0)
  await page.request.post('/control/expire', { data: { order_id: order!.group_order_id } })
  await page.reload()
  await expect(page.getByText('购买失败')).toBeVisible()
})

test('an order that is not paid waits, and can be cancelled', async ({ page }) => {
  await openOrder(page)
  await payOutside(page, page.getByRole('button', { name: '立即支付' }), '取消支付')
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText(/剩余付款时间/)).toBeVisible({ timeout: 20_000 })
  await page.getByRole('button', { name: '取消订单' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  // The record changes some time after the tap, so it is read again until it matches. The optional
  // chaining lets an empty list count as "not yet" instead of throwing.
  await expect.poll(async () => (await orders(page))[0]?.state).toBe('cancelled')
})

test('a lost reply leads to what was bought, not to a second purchase', async ({ page }) => {
  await openOrder(page)
  // route.fetch lets the request reach the server, so the order is really made, and the abort then
  // hides the reply from the page. Without the fetch there would be no order to find under the
  // records.
  await page.route('**/api/order/create', async (route) => {
    await route.fetch()
    await route.abort()
  })
  await page.getByRole('button', { name: '立即支付' }).click()
  await page.getByRole('button', { name: '查看记录' }).click()
  await expect(top(page).getByText('取消订单')).toBeVisible()
  const [order] = await orders(page)
  expect(order).toMatchObject({ state: 'unpaid' })

  await top(page).getByRole('button', { name: '继续支付' }).click()
  await payOutside(page, top(page).getByRole('button', { name: '支付宝' }).first())
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('支付失败')).toBeVisible({ timeout: 10_000 })
  await ask(page, '/control/pay', { order_id: order!.group_order_id }) // the bank took its time
  await expect(top(page)).toHaveAttribute('data-route', /box_new_open_card/, { timeout: 10_000 })
  expect(await orders(page)).toMatchObject([{ state: 'paid' }])
})

test('who first looks for an order without an answer comes back to what he was buying', async ({ page }) => {
  await openOrder(page)
  // Here the request is dropped before it reaches the server, and only once, so the next attempt
  // goes through.
  await page.route('**/api/order/create', (route) => route.abort(), { times: 1 })
  await page.getByRole('button', { name: '立即支付' }).click()
  await page.getByRole('button', { name: '关闭' }).last().click()

  await openOrder(page) // another cart
  await page.getByRole('button', { name: '立即支付' }).click()
  await expect(page.getByText(/上一笔订单可能已提交/)).toBeVisible()
  await page.getByRole('button', { name: '查看记录' }).click()
  await expect(top(page)).toHaveAttribute('data-route', /open_card_list/)
  await page.goBack()
  await top(page).getByRole('button', { name: '立即支付' }).click()
  await expect(page.getByText(/可能仍在提交/)).toBeVisible()
  await payOutside(page, page.getByRole('button', { name: '确定' }))
  // The dropped attempt left no order behind, so the one counted here comes from the second cart.
  expect(await orders(page)).toHaveLength(1)
})

test('an order found again after a reload can still be paid', async ({ page }) => {
  await openOrder(page)
  await payOutside(page, page.getByRole('button', { name: '立即支付' }))
  await page.reload()
  await expect(page.getByText(/剩余付款时间/)).toBeVisible()

  await page.locator('.order-notes').getByRole('checkbox').nth(1).click()
  await page.locator('.order-bar').getByRole('button', { name: '立即支付' }).click()
  await payOutside(page, page.locator('.pay-now'), '已支付')
  await page.getByRole('button', { name: '确定' }).click()
  await expect(top(page)).toHaveAttribute('data-route', /box_new_open_card/, { timeout: 20_000 })
  expect(await orders(page)).toMatchObject([{ state: 'paid' }])
})

test('a browser that refuses the checkout page gets a link to tap, until the order is paid', async ({ page }) => {
  // Init scripts run before the page's own scripts on each load, so this has to precede openOrder.
  // A null from window.open is what a page gets when its popup is blocked.
  await page.addInitScript(() => {
    window.open = () => null
  })
  await openOrder(page)
  await page.getByRole('button', { name: '立即支付' }).click()
  await payOutside(page, page.getByRole('link', { name: '前往支付' }), '已支付')
  await expect(top(page)).toHaveAttribute('data-route', /box_new_open_card/, { timeout: 20_000 })
})
