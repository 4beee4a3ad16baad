/*
 * Walks through the shop as a buyer and as a would-be merchant: exchange for points, search,
 * checkout with coupons, presale, following a shop and applying to sell. What a test needs is
 * prepared through /control/set or the API, and the page is then opened at the resulting address.
 * Two tests let the server do its work but withhold the answer, and expect the page to find out
 * the truth. They empty the complaints at their end, since those failures were meant.
 */
import type { Route } from '@playwright/test'
import { ask, expect, loggedIn, payOutside, stateOf, test, top } from './world'

interface Entry {
  uid: number
  product_id: number
  num: number
  product: { store_name: string }
}

test('goods are found on their shelf, chosen and exchanged, and lie in the warehouse', async ({ page, complaints }) => {
  const { user } = await loggedIn(page)
  await page.goto('/pages/user/index')
  await top(page).getByRole('button', { name: '积分商城' }).click()
  await top(page).getByRole('button', { name: '球迷周边' }).click()
  await top(page).getByRole('button', { name: 'T 恤' }).click()
  await top(page)
    .getByRole('button', { name: /短袖 T 恤/ })
    .click()

  await top(page)
    .getByRole('button', { name: /^9900\s*积分兑换/ })
    .click()
  // A locator is looked up anew at each use, so this one also serves for the sheet of the other
  // product further down.
  const sheet = top(page).getByRole('dialog')
  // The ^ keeps XL out: without it both sizes would match, and a click on two elements fails. This
  // size offers a notice instead of the exchange, so the button has to follow the choice.
  await sheet.getByRole('radio', { name: /^L/ }).click()
  await expect(sheet.getByRole('button', { name: '到货通知' })).toBeVisible()
  await sheet.getByRole('radio', { name: 'XL' }).click()
  await sheet.getByRole('button', { name: /^9900\s*积分兑换/ }).click()
  await expect(top(page).getByText('兑换成功,请前往仓库提取或使用！')).toBeVisible()

  const all = Object.values(await stateOf<Record<string, Entry>>(page, 'warehouse'))
  // The warehouse in the state isn't limited to this user, hence the filter by uid.
  const own = all.filter(({ uid }) => Number(uid) === user.uid).map(({ product }) => product.store_name)
  expect(own).toContain('短袖 T 恤 「拆到为止」 重磅纯棉 云白 XL')
  await page.goBack()
  await expect(top(page).locator('.goods-actions')).toContainText('2700')

  await test.step('an exchange without an answer is not paid twice', async () => {
    await page.goto('/pages/goods_details/index?id=8004')
    // route.fetch() carries the request to the server, so the exchange is booked there. The page
    // gets an empty 500 all the same and can't tell from it whether it has paid.
    const lose = async (route: Route) => {
      await route.fetch()
      await route.fulfill({ status: 500, body: '' })
    }
    await page.route('**/store/product/buy', lose, { times: 1 })
    const exchange = { name: /^990\s*积分兑换/ }
    await top(page).getByRole('button', exchange).click()
    await sheet.getByRole('button', exchange).click()
    await expect(top(page).getByText('兑换成功,请前往仓库提取或使用！')).toBeVisible() // the purse has told
    await page.goBack()
    await expect(sheet).toHaveCount(0)
    // 2700 − 990 = 1710. Had the exchange been sent and booked a second time, 720 would be left.
    await expect(top(page).locator('.goods-actions')).toContainText('1710')
    complaints.length = 0 // the lost answer
  })

  // The points change on the server behind the page's back, so it is loaded again before the
  // check.
  await ask(page, '/control/set', { place: `users.${user.uid}.total_point`, value: 0 })
  await page.reload()
  await expect(top(page).locator('.goods-actions')).toContainText('我的积分:0')
})

test('a range of points stays, whatever is looked for', async ({ page }) => {
  await loggedIn(page)
  await page.goto('/pages/columnGoods/goods_list/index')
  await top(page).getByRole('button', { name: '积分区间' }).click()
  await page.getByRole('button', { name: '1000以下' }).click()
  await expect(top(page).locator('.goods-tile')).toHaveCount(1)
  await top(page).getByPlaceholder('搜索商品名称').fill('周年纪念') // can be had for pieces only
  await page.keyboard.press('Enter')
  // The word alone would find the badge. Nothing is found because the range still holds beside it,
  // which the next steps prove: with the range lifted, the same search shows the badge.
  await expect(top(page).getByText('没有找到相关商品')).toBeVisible()
  await top(page).getByRole('button', { name: '1000以下' }).click()
  await page.getByRole('button', { name: '全部' }).click()
  await expect(top(page).getByText('周年纪念徽章')).toBeVisible()
  await expect(top(page).getByRole('button', { name: '碎片区间' })).toBeVisible()
})

test('the price on the button is what is paid, and the order is with its merchant', async ({ page }) => {
  const { token } = await loggedIn(page)
  // Prices are in hundredths: the coupons take off 15.00 and 10.00. Setting the other fields too
  // makes both usable for this order, whatever the state held before.
  for (const [id, price] of [
    [501, 1500],
    [502, 1000],
  ] as const) {
    for (const [field, value] of Object.entries({ price, threshold: 0, type: 0, range: '5' })) {
      await ask(page, '/control/set', { place: `coupons.${id}.${field}`, value })
    }
  }
  const goods = { product_id: 8003, cart_num: 1, product_attr_unique: '8003v1', is_new: 1, product_type: 0 }
  const { cart_id } = await ask<{ cart_id: number }>(page, '/api/user/cart/create', goods, token)
  await page.goto(`/pages/users/order_confirm/order_pay?cartId=${cart_id}`)
  const bar = top(page).locator('.order-bar')
  // The larger coupon is already taken off without a choice. One more piece adds 326 − 158 = 168
  // further down, so one costs 168: 168 − 15 = 153 here, and 168 − 10 = 158 with the other coupon.
  // For two it is 336 − 10 = 326, as the coupon counts once for the order and not for each piece.
  await expect(bar).toContainText('￥153.00')

  await top(page)
    .getByRole('button', { name: /^优惠券/ })
    .click()
  const coupon = top(page).getByRole('dialog').locator('.coupon-ticket', { hasText: '平台满减券' })
  await coupon.getByRole('button', { name: '规则' }).click() // chooses nothing
  await page.getByRole('alertdialog').getByRole('button', { name: '关闭' }).click()
  await coupon.click()
  await expect(bar).toContainText('￥158.00')
  await top(page).getByRole('button', { name: '增加' }).click()
  await expect(bar).toContainText('￥326.00')
  await top(page).getByPlaceholder('选填备注信息').fill('送人的，请包好')

  await bar.getByRole('button', { name: '立即结算' }).dblclick() // the second tap doesn't pay
  await expect(top(page).locator('.checkout-amount')).toContainText('326.00')
  await expect(bar.getByRole('button', { name: '确认支付' })).toBeEnabled()
  // This reads the state once, without retrying. The check above comes first so that the checkout
  // has settled, and a payment started by the second tap would have left its order here.
  expect(await stateOf(page, 'orders')).toEqual({})
  await payOutside(page, bar.getByRole('button', { name: '确认支付' }), '已支付')
  await page.getByRole('alertdialog').getByRole('button').last().click()
  await expect(top(page)).toHaveAttribute('data-route', /order_list/)
  const order = top(page).getByRole('article').first()
  await expect(order).toContainText('九宫格收藏册 真皮款')
  await order.getByRole('button', { name: '查看详情' }).click()
  await expect(top(page).getByText('￥326.00')).toBeVisible()
  await expect(top(page).getByText('送人的，请包好')).toBeVisible()
})

test('a presale takes its deposit, and asks for consent to it', async ({ page }) => {
  const { token } = await loggedIn(page)
  const goods = { product_id: 8029, cart_num: 1, product_attr_unique: '8029v1', is_new: 1, product_type: 2 }
  const { cart_id } = await ask<{ cart_id: number }>(page, '/api/user/cart/create', goods, token)
  await page.goto(`/pages/users/order_confirm/order_pay?cartId=${cart_id}`)
  await expect(top(page).getByText('定金 ￥200.00 尾款 ￥1180.00')).toBeVisible()
  // The consent is looked at but not given, so the confirmation below has to stop at the reminder.
  await expect(top(page).getByRole('button', { name: '我已同意定金不退等预售协议' })).toBeVisible()
  await top(page).getByRole('button', { name: '立即结算' }).click()
  await top(page).getByRole('button', { name: '确认支付' }).click()
  await expect(page.getByText('请阅读并勾选协议')).toBeVisible()
})

test('a shop that is left on one page is left on the other', async ({ page }) => {
  await loggedIn(page)
  await page.goto('/pages/store/home/index?id=101')
  await top(page).getByRole('button', { name: '+ 关注' }).click()
  await expect(top(page).getByRole('button', { name: '已关注' })).toBeVisible()
  await top(page)
    .getByRole('button', { name: /人关注/ })
    .click()
  await expect(top(page)).toHaveAttribute('data-route', /store\/detail/)
  await top(page).getByRole('button', { name: '已关注' }).click()
  await expect(top(page).getByRole('button', { name: '+ 关注' })).toBeVisible()
  await page.goBack()
  // Both pages have a follow button with the same words. Without waiting for the route, the last
  // check could pass on the page that is being left.
  await expect(top(page)).toHaveAttribute('data-route', /store\/home/)
  await expect(top(page).getByRole('button', { name: '+ 关注' })).toBeVisible()
})

test('who wants to sell keeps what he has entered, and learns what became of a lost answer', async ({
  page,
  complaints,
}) => {
  await loggedIn(page)
  // The first request for the choices fails, yet a category is picked further down. The page
  // therefore has to ask again by itself.
  await page.route('**/merchant/intention/choices', (route) => route.abort(), { times: 1 })
  await page.goto('/pages/store/settled/index')
  await top(page).getByPlaceholder('请输入商户名称').fill('三分球卡社')
  await top(page).getByPlaceholder('请输入姓名').fill('王小满')
  await top(page)
    .getByRole('button', { name: /^商户分类/ })
    .click()
  await top(page).getByRole('dialog').getByRole('button', { name: '二手单卡' }).click()
  // One picture serves both uploads. They differ in name and type alone, so the refusal of the
  // first can't come from its content.
  const buffer = await page.screenshot()
  for (const [name, mimeType] of [
    ['moving.gif', 'image/gif'],
    ['licence.png', 'image/png'],
  ] as const) {
    // The promise is made before the click and awaited after it, or the chooser could open
    // unnoticed.
    const chooser = page.waitForEvent('filechooser')
    await top(page)
      .getByRole('button', { name: /^上传图片/ })
      .click()
    await (await chooser).setFiles({ name, mimeType, buffer })
    if (mimeType === 'image/gif') await expect(page.getByText('不支持该图片格式')).toBeVisible()
  }
  await expect(top(page).getByRole('button', { name: '删除图片' })).toBeVisible()
  // What was entered has to outlast the reload: the category is checked right after it, and the
  // name isn't filled in again before the form is sent.
  await page.reload()

  await expect(top(page).getByRole('button', { name: '商户分类 二手单卡' })).toBeVisible()
  await top(page).getByPlaceholder('请输入手机号').fill('13800000000')
  await top(page).getByRole('button', { name: '获取验证码' }).click()
  await top(page).getByPlaceholder('填写验证码').fill('1234')
  await top(page).getByRole('checkbox').click()
  // The application reaches the server, but the connection breaks before an answer. The page still
  // has to report success, so it must learn of it in another way than from this reply.
  const lose = async (route: Route) => {
    await route.fetch()
    await route.abort()
  }
  await page.route('**/merchant/intention/create', lose, { times: 1 })
  await top(page).getByRole('button', { name: '提交申请' }).click()
  await expect(top(page).getByText('恭喜，您的资料提交成功')).toBeVisible()
  await page.goto('/pages/store/settled/index')
  await expect(top(page).getByText('您有正在审核中的申请')).toBeVisible()
  // Once the application has gone through, the kept entries are dropped: the form starts empty.
  await expect(top(page).getByPlaceholder('请输入商户名称')).toHaveValue('')
  await top(page).getByRole('button', { name: '申请记录' }).click()
  await expect(top(page).getByRole('article')).toContainText('审核中')
  complaints.length = 0 // the lost answers
})
