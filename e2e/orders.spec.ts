/*
 * Follows orders through their life. The first test plays both sides on two pages, and its steps
 * hand one order from merchant to buyer and back, so they can't be reordered. The second works
 * through the tabs of one order list and withholds replies after the server has acted; the list
 * must then show what was really booked. Its counts depend on the steps before.
 */
import { expect, loggedIn, test, top } from './world'

test('an order is cheapened, paid, shipped, followed and received', async ({ page, friend }) => {
  const staff = await friend('13600000000')
  await loggedIn(page)

  await test.step('the merchant lowers the price of an unpaid order', async () => {
    await staff.goto('/pages/admin/orderList/index?status=unpaid')
    await top(staff).locator('article').filter({ hasText: '共1件 ￥1280.00' }).click()
    await top(staff).getByRole('button', { name: '一键改价' }).click()
    await top(staff).getByRole('textbox', { name: '金额' }).fill('1200')
    await top(staff).getByRole('button', { name: '保存' }).click()
    await expect(top(staff).getByText('￥1200.00').first()).toBeVisible()
  })

  await test.step('the buyer sees it and pays', async () => {
    await page.goto('/pages/users/order_list/index')
    // The two sides see different sums for the same order: 1200.00 at the merchant's, 1248.90
    // here. The buyer's row has to be found by the latter.
    const order = top(page).locator('article').filter({ hasText: '￥1248.90' })
    await order.getByRole('button', { name: '立即付款' }).click()
    await top(page).getByRole('button', { name: '点券支付' }).click()
    await expect(page.getByText('购买成功')).toBeVisible()
  })

  await test.step('the merchant ships it', async () => {
    await staff.goto('/pages/admin/orderList/index')
    await top(staff).locator('article').filter({ hasText: '￥1200.00' }).getByRole('button', { name: '去发货' }).click()
    await top(staff).getByPlaceholder('填写快递单号').fill('SF2026123456')
    await top(staff).getByRole('button', { name: '确认提交' }).click()
    await expect(staff.getByText('发货成功')).toBeVisible()
  })

  await test.step('the buyer follows the parcel and confirms that it is there', async () => {
    await page.goto('/pages/users/order_list/index?status=2')
    const order = top(page).locator('article').first()
    await expect(order).toContainText('星河系列')
    await order.getByRole('button', { name: '查看物流' }).click()
    await expect(top(page).getByText('SF2026123456')).toBeVisible()
    await expect(top(page).locator('li').first()).toContainText('等待快递员')
    await page.goBack()
    await order.getByRole('button', { name: '确认收货' }).click()
    await top(page).getByRole('button', { name: '确定收货' }).click()
    // Looked up by name, because first() would now point to whichever order moved up.
    await expect(top(page).locator('article').filter({ hasText: '星河系列' })).toHaveCount(0)
  })
})

test('an order over is cleared away, and a lost reply leaves the truth on the screen', async ({ page, complaints }) => {
  await loggedIn(page)
  await page.goto('/pages/users/order_list/index?status=-1')
  // Evaluated at each use against the page on top, so it follows the changes of tab below.
  const orders = top(page).locator('article')

  await test.step('what was bought for money is bought again', async () => {
    await orders.filter({ hasText: '待评价' }).click()
    await top(page).getByRole('button', { name: '再次购买' }).click()
    await expect(top(page).locator('.order-bar')).toContainText('￥47.60')
    await expect(top(page).getByText('软卡套 100 只装')).toBeVisible()
    // Two steps back: from the checkout to the order, and from there to the list.
    await page.goBack()
    await page.goBack()
  })

  await test.step('a presale whose final payment was missed', async () => {
    // Waits for all 20 rows, as last() on a list still filling could pick another order. The tab
    // counts beyond them: it says 30 after the cancellation.
    await expect(orders).toHaveCount(20)
    await orders.filter({ hasText: '预售' }).last().click()
    await expect(top(page).getByText('阶段二： 交易已关闭')).toBeVisible()
    await top(page).getByRole('button', { name: '取消订单' }).click()
    await page.getByRole('button', { name: '确定' }).click()
    await expect(top(page).getByRole('tab', { name: '全部' })).toContainText('30')
  })

  await test.step('a receipt that the server has booked but not answered', async () => {
    await top(page).getByRole('tab', { name: '待收货' }).click()
    await expect(orders).toHaveCount(3)
    // No limit of times here: a repeated receipt would lose its answer too. Success can't come
    // from this reply, so the page has to look up the order's state.
    await page.route('**/order/take/*', async (route) => {
      await route.fetch()
      await route.abort()
    })
    await orders.last().getByRole('button', { name: '确认收货' }).click()
    await top(page).getByRole('button', { name: '确定收货' }).click()
    await expect(page.getByText('操作成功')).toBeVisible()
    await expect(orders).toHaveCount(2)
  })

  await test.step('a merchant that was urged, and an order that was cancelled, without an answer', async () => {
    // One handler for both actions. Unlike the aborted receipt, these get a readable error, whose
    // message must not reach the user when the action was in fact booked.
    await page.route(/order\/(userDealDelayDelivery|cancel)/, async (route) => {
      await route.fetch()
      await route.fulfill({ status: 500, json: { status: 500, message: '系统繁忙', data: null } })
    })
    await top(page).getByRole('tab', { name: '待发货' }).click()
    await top(page).getByRole('button', { name: '尽快发货' }).click()
    await expect(page.getByText('已催商家发货')).toBeVisible()
    await expect(top(page).getByRole('button', { name: '尽快发货' })).toHaveCount(0)

    await top(page).getByRole('tab', { name: '待付款' }).click()
    await orders.filter({ hasText: '￥89.00' }).click()
    await top(page).getByRole('button', { name: '取消订单' }).click()
    await page.getByRole('button', { name: '确定' }).click()
    await expect(page.getByText('取消订单成功')).toBeVisible()
    await expect(orders).toHaveCount(2)
    // An absence passes at once, so it is checked last, after the success message and the
    // shortened list have been waited for.
    await expect(page.getByText('系统繁忙')).toHaveCount(0)
  })
  complaints.splice(0) // of the replies that were lost
})
