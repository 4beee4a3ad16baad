/*
 * Follows warehouse items as they are given away, sent home or exchanged for points, mostly while
 * replies get lost or another phone changes the same items. Pages are driven as a user would, and
 * the server's state is read or changed beside them through `ask` and `stateOf`. Routes either
 * lose the reply after the server has acted or stop the request before it gets there, and the
 * expected message depends on which. Tests that lose something empty `complaints` afterwards, or
 * its fixture would fail them.
 */
import type { Route } from '@playwright/test'
import { ask, expect, loggedIn, payOutside, stateOf, test, top } from './world'

/**
 * What is read of a warehouse entry. The server may write numbers as texts, so `product_id` goes
 * through `Number` before it is compared.
 */
interface Entry {
  uid: number
  product_id: number
  num: number
  state: string
}

test.use({ timezoneId: 'Asia/Shanghai' }) // the server's times are local ones

/** What is in the warehouse ends with one owner: at home, with a friend, or for points. */
test('three cards go home in one parcel, and a fourth to a friend', async ({ page, friend }) => {
  await loggedIn(page)
  await page.goto('/pages/users/warehouse/warehouse?pageType=1&wechat_user=ann')
  const row = (name: string) => top(page).locator('.item-row', { hasText: name })
  // One popup serves the gift, the quantity and the confirmation, so steps tell them apart by
  // heading or button.
  const dialog = page.locator('.quantity-popup')

  await test.step('give one away', async () => {
    await row('星河 签字卡').getByRole('button', { name: '赠送' }).click()
    await dialog.getByRole('button', { name: '知道了' }).click()
    await expect(dialog.getByRole('heading', { name: '赠送给好友' })).toBeVisible()
    await dialog.getByRole('button', { name: '赠送' }).click()
    await expect(dialog).toHaveCount(0)
    // The link that was sent is kept in local storage; the empty text lets the poll below go on
    // while nothing is there yet.
    const sent = async () => page.evaluate(() => localStorage.getItem('dev:sent') ?? '')
    await expect.poll(sent).toContain('giftid=')
    const other = await friend('13900000000')
    // `friend` returns only the page, so the login is asked for again to get a token. The page
    // keeps the values of the first login, because seeding happens once.
    const { token } = await loggedIn(other, '13900000000')
    const place = { province: '浙江省', city: '杭州市', district: '西湖区', detail: '文三路 1 号', city_id: 1 }
    await ask(other, '/api/user/address/create', { ...place, real_name: '阿树', phone: '13900000000' }, token)
    // Takes the letters, digits and underscores after `giftid=`, so a further parameter would be
    // left out.
    await other.goto(`/pages/user/index?giftid=${(await sent()).match(/giftid=(\w+)/)![1]}`)
    await expect(other.getByText('已放入您的仓库')).toBeVisible()
    await other.context().close()
    await page.reload()
    // This row shows that the list has loaded; without it, the count of 0 below could pass on a
    // list still empty.
    await expect(row('磁吸卡砖 35PT')).toBeVisible()
    await expect(row('星河 签字卡')).toHaveCount(0)
  })

  await test.step('choose three and order them', async () => {
    await row('磁吸卡砖 35PT').getByRole('button', { name: '提货' }).click()
    // Raises the quantity from 1 to 2; with the one 云岭苍鹭 that makes the 3 expected below.
    await dialog.getByRole('button', { name: '增加' }).click()
    await dialog.getByRole('button', { name: '确定' }).click()
    await row('云岭苍鹭').getByRole('button', { name: '提货' }).click()
    await expect(top(page).getByText('已选3件')).toBeVisible()
    await top(page).locator('.pickup-bar').getByRole('button', { name: '确定' }).click()
    await dialog.getByRole('button', { name: '确定' }).click()
    // These three go without postage, whereas the single item of the next test costs 10.00.
    await expect(top(page).getByText('邮费：0.00元')).toBeVisible()
    await top(page).getByRole('button', { name: '去支付' }).click()
    await top(page).getByRole('button', { name: '查看订单' }).click()
  })

  await test.step('follow the parcel until it is there', async () => {
    await expect(top(page).getByText('云岭苍鹭').first()).toBeVisible()
    const orders = Object.values(await stateOf<Record<string, { kind: string; order_id: number }>>(page, 'orders'))
    const { order_id } = orders.find(({ kind }) => kind === 'pickup')!
    // Ships the order on the server's side, which gives the tracking page a parcel to show.
    await page.request.post('/control/ship', { data: { order_id } })
    await page.goto(`/pages/users/goods_logistics/index?orderId=${order_id}`)
    await expect(top(page).getByText('SF1392026000')).toBeVisible()
    await page.goto(`/pages/order_details/index?order_id=${order_id}`)
    await top(page).getByRole('button', { name: '确认收货' }).click()
    await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).click()
    await expect(top(page).getByRole('button', { name: '确认收货' })).toHaveCount(0)
  })

  const entries = Object.values(await stateOf<Record<string, Entry>>(page, 'warehouse'))
  // Three pieces but two entries, as the two of one kind share an entry.
  const gone = entries.filter(({ product_id }) => [7001, 7005].includes(Number(product_id)))
  expect(gone.map(({ state }) => state)).toEqual(['shipped', 'shipped'])
})

test('a pickup without an answer keeps its address, and its postage can still be paid', async ({
  page,
  complaints,
}) => {
  const { token } = await loggedIn(page)
  // Puts the item into the cart directly, so the test can start at the order page.
  const line = { product_id: 7002, cart_num: 1, product_attr_unique: 'w7002', product_type: 0 }
  const { cart_id } = await ask<{ cart_id: number }>(page, '/api/user/cart/create', line, token)
  await page.goto(`/pages/users/warehouse/submit_order?pageType=1&cartIds=${cart_id}`)
  await expect(top(page).getByText('邮费：10.00元')).toBeVisible()
  await page.route('**/order/create_store_item*', async (route) => {
    // The order is made although its reply is lost. From here on it may exist with this address,
    // which is why the address can't be changed any more.
    await route.fetch()
    await route.abort()
  })
  await top(page).getByRole('button', { name: '去支付' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: '关闭' }).click()
  await top(page).getByText('文三路').click()
  await expect(page.getByText('收货地址不能修改')).toBeVisible()
  complaints.splice(0) // of the reply that was lost

  await page.route('**/order/status/*', async (route) => {
    const reply = await (await route.fetch()).json()
    // Without this field the page still has to show the time left, which begins with `14:` below.
    delete reply.data.count_down_pay
    await route.fulfill({ json: reply })
  })
  const [order] = Object.values(await stateOf<Record<string, { kind: string; order_id: number }>>(page, 'orders'))
  await page.goto(
    `/pages/users/warehouse/order_pay_result?orderPrice=10&truePayType=KjAliWap&orderid=${order!.order_id}`,
  )
  await expect(top(page).getByRole('button', { name: /重新支付 *14:/ })).toBeVisible()
  // The payment page is closed without an answer, so the order stays unpaid even though he then
  // says that he has paid.
  await payOutside(page, top(page).getByRole('button', { name: /重新支付/ }))
  await page.getByRole('alertdialog').getByRole('button').last().click() // he says that he has paid
  // Stopped before it reaches the server, so the first round cancels nothing and must say that the
  // result is unknown; the second goes through and returns the goods.
  await page.route('**/order/cancel/*', (route) => route.abort(), { times: 1 })
  for (const outcome of ['请稍后查看订单是否已取消', '商品已退回您的仓库']) {
    await top(page).getByRole('button', { name: '取消订单' }).click()
    // Chosen by its text, so that another alert still on the page isn't taken for the question.
    const question = page.getByRole('alertdialog').filter({ hasText: '若已付款' })
    await question.getByRole('button').last().click()
    await expect(page.getByText(outcome)).toBeVisible()
  }
  complaints.splice(0) // of the request that was lost
})

test('cards whose sale was never answered are neither sold twice nor called sold when they were not', async ({
  page,
  complaints,
}) => {
  const { token } = await loggedIn(page)
  await page.goto('/pages/users/user_store_sell/index')
  const card = top(page).locator('article', { hasText: '软卡套 100 只装' })
  const sheet = page.getByRole('dialog')
  // The quantity starts at 1, so one tap on 增加 makes it two.
  async function sellTwo() {
    await card.getByRole('button', { name: '兑换趣豆' }).click()
    await sheet.getByLabel('增加').click()
    await sheet.getByRole('button', { name: '兑换趣豆' }).click()
  }
  await expect(card.getByText('x7')).toBeVisible()
  // The sale is booked and then its reply is lost: 7 - 2 = 5 in the warehouse, from which the page
  // may conclude that it succeeded.
  await page.route('**/store/product/sell/*', (route) => route.fetch().then(() => route.abort()), { times: 1 })
  await sellTwo()
  await expect(page.getByText('兑换趣豆成功')).toBeVisible()
  await expect(card.getByText('x5')).toBeVisible()

  // Sells two behind the page's back: the server has 3 left while the page still shows 5.
  await ask(page, '/api/store/product/sell/7004', { id: 7004, num: 2 }, token) // on another phone
  // This sale doesn't reach the server, yet the count falls from 5 to 3 just as if it had. The
  // page can't tell whose sale that was, so it only points to the warehouse.
  await page.route('**/store/product/sell/*', (route) => route.abort(), { times: 1 })
  await sellTwo()
  await expect(page.getByText('结果请以仓库中的物品为准')).toBeVisible()
  await expect(card.getByText('x3')).toBeVisible()
  complaints.splice(0) // of the replies that were lost
})

test('a card whose exchange takes long leaves the list that was opened meanwhile', async ({ page }) => {
  await loggedIn(page)
  await page.goto('/pages/user/index')
  const warehouse = top(page).getByRole('button', { name: '官方仓库' })
  await warehouse.click()
  const card = top(page).locator('.item-row', { hasText: '星河 签字卡' })
  let book = () => {}
  // The promise hands its `end` to `book` at once, so the test decides when the held sale goes on.
  const patience = new Promise<void>((end) => {
    book = end
  })
  // The server isn't asked until `book` is called; the message is then replaced by one that can be
  // recognised.
  await page.route('**/store/product/sell/*', async (route) => {
    await patience
    await route.fulfill({ json: { ...(await (await route.fetch()).json()), msg: '已换成206积分' } })
  })
  await card.getByRole('button', { name: '兑换' }).click()
  await page
    .locator('.quantity-popup')
    .getByRole('button', { name: /确认兑换/ })
    .click()
  // Leaves the list that started the exchange and opens a new one, which must drop the card when
  // the late answer comes.
  await page.goBack()
  await warehouse.click()
  // Checked before `book` is called: the sale hasn't happened yet, so the new list still has the
  // card.
  await expect(card).toBeVisible()
  book()
  await expect(page.getByText('已换成206积分')).toBeVisible()
  await expect(card).toHaveCount(0)
})

test('what is chosen stays, while the rows come and when another phone took one of them', async ({ page }) => {
  const { token } = await loggedIn(page)
  // Listened for before the page opens, so the reply can't be missed. The `$` admits only the
  // address without a query; the rows asked for later have one.
  const isKnown = page.waitForResponse(/user\/store$/)
  await page.goto('/pages/users/warehouse/warehouse?pageType=0')
  await isKnown
  let answer = () => {}
  const patience = new Promise<void>((end) => {
    answer = end
  })
  const hold = (route: Route) => patience.then(() => route.continue())
  // Holds one request for rows, so that the first card is chosen while they are still on their
  // way.
  await page.route(/user\/store\?/, hold, { times: 1 })
  await top(page).getByRole('tab', { name: '官方仓库' }).click()
  const row = (name: string) => top(page).locator('.item-row', { hasText: name })
  await row('星河 签字卡').getByRole('button', { name: '提货' }).click()
  await expect(top(page).getByText('已选1件')).toBeVisible()
  // Set up before `answer` lets the request go, or the reply might come first.
  const hasCome = page.waitForResponse(/user\/store\?/)
  answer()
  await hasCome
  await row('云岭苍鹭').getByRole('button', { name: '提货' }).click()
  // Two, because the first choice outlived the arrival of the rows.
  await expect(top(page).getByText('已选2件')).toBeVisible()
  const entries = Object.values(await stateOf<Record<string, Entry & { id: number }>>(page, 'warehouse'))
  const { id, product_id } = entries.find(({ product_id }) => Number(product_id) === 7002)!
  // Sells the chosen 星河 签字卡 as another phone would; the page doesn't know of it until it confirms.
  await ask(page, `/api/store/product/sell/${product_id}`, { store_id: id, num: 1 }, token)

  await top(page).locator('.pickup-bar').getByRole('button', { name: '确定' }).click()
  await page.locator('.quantity-popup').getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('该商品已不在仓库中')).toBeVisible()
  await expect(row('星河 签字卡')).toHaveCount(0)
  // Only the missing card leaves the choice: 2 - 1 = 1, and the other stays chosen.
  await expect(top(page).getByText('已选1件')).toBeVisible()
})
