/*
 * Buys and opens draws from a prize pool, and checks that nobody pays twice, loses sight of a
 * prize or is shown it again. The control requests prepare the server before a page uses it: which
 * levels come out, how many draws are owned, what is refused. Handlers then delay or drop single
 * replies, mostly after the server has done its part. Results are judged by the cards on show, by
 * the stock or draws left and, for payments, by the server's own state. Where a reply is dropped
 * on purpose, the test empties complaints afterwards.
 */
import { ask, expect, loggedIn, payOutside, stateOf, test, top } from './world'

const POOL = 3501
const PAGE = `/pages/reward/reward?product_id=${POOL}`

test('a trial, ten draws paid outside, and a progress prize', async ({ page, complaints }) => {
  await loggedIn(page)
  await ask(page, '/control/draws', { product_id: POOL, levels: ['C赏', 'F赏', 'F赏', 'C赏'] })
  await page.goto(PAGE)
  const stock = top(page).getByText(/当前奖池/)
  await expect(stock).toHaveText('当前奖池：44/80') // somebody owns three of its 47

  await top(page).getByRole('button', { name: '试玩' }).click()
  await expect(top(page).getByText('以上为试玩结果，仅供参考')).toBeVisible()
  await top(page).getByRole('button', { name: '来真的' }).click()

  await top(page).getByRole('button', { name: '十连抽' }).click()
  const pay = top(page).getByRole('button', { name: /确认支付￥\d/ })
  await expect(top(page).getByText('-￥20.00')).toBeVisible()
  // Takes the first number out of the button's text, so '确认支付￥180.00' gives '180.00', to be
  // compared with the stored order at the end.
  const price = (await pay.textContent())!.match(/[\d.]+/)![0]
  // This first tap comes before the consent and must be answered with the notice; the payment
  // starts further down, after the checkbox.
  await pay.click()
  await expect(page.getByText('请先同意购买须知')).toBeVisible()
  await top(page).getByRole('checkbox').click()
  await payOutside(page, pay, '已支付')
  await page.getByRole('button', { name: '确定' }).click()

  const cards = top(page).locator('.prize-card')
  // Catches the reveal midway: three cards are out when the skip is tapped, and the other seven
  // must then follow.
  await expect(cards).toHaveCount(3, { timeout: 10_000 }) // the third one is given its time
  await top(page).getByRole('button', { name: '跳过' }).click()
  await expect(cards).toHaveCount(10)
  await top(page).getByRole('button', { name: '再来一次' }).click()
  await expect(top(page).getByText('恭喜您获得进度赏')).toBeVisible()
  await top(page).getByRole('button', { name: '继续抽奖' }).click()
  // Ten draws from 44 leave 34. The same figure after the reload shows that nothing more was
  // drawn.
  await expect(stock).toHaveText('当前奖池：34/80')
  const [order] = Object.values(await ask<Record<string, { pay: number }>>(page, '/control/state', { place: 'orders' }))
  // The order is kept in hundredths. The product is rounded because 19.99 * 100 gives
  // 1998.9999999999998 in floating point.
  expect(Number(order!.pay)).toBe(Math.round(Number(price) * 100))

  await page.reload()
  await expect(stock).toHaveText('当前奖池：34/80')
  await expect(top(page).locator('.prize-reveal')).toHaveCount(0)
  expect(complaints).toEqual([])
})

test('prizes whose reply was lost are told to lie in the warehouse', async ({ page, complaints }) => {
  await loggedIn(page)
  await page.goto(PAGE)
  await top(page).getByRole('button', { name: '五连抽' }).click()
  await top(page).getByRole('checkbox').click()
  await top(page)
    .getByRole('radio', { name: /点券支付/ })
    .click()
  await page.route(
    '**/openARewardAward/*',
    async (route) => {
      await route.fetch() // the server opens them
      await route.abort()
    },
    { times: 1 },
  )
  await top(page)
    .getByRole('button', { name: /确认支付￥\d/ })
    .click()
  await expect(page.getByText('开奖结果未能显示')).toBeVisible({ timeout: 10_000 })
  await page.getByRole('button', { name: '前往仓库' }).click()
  await expect(top(page)).toHaveAttribute('data-route', /warehouse/)
  // splice(0) empties the very array that the fixture handed over; a new array would leave that
  // one as it was.
  complaints.splice(0) // of the reply that was lost
})

test('a late reply costs no second draw', async ({ page }) => {
  await loggedIn(page) // owns three draws
  await page.goto(PAGE)
  await page.route('**/openAReward/*', async (route) => {
    // The request itself is held, so the server hears of the draw 4.5 s late. There is no limit of
    // times, so a repeated request would be held just as long.
    await new Promise((done) => setTimeout(done, 4500))
    await route.continue()
  })
  await top(page)
    .getByRole('button', { name: /还有3次/ })
    .click()
  await expect(top(page).getByText('以上奖品已放入仓库')).toBeVisible({ timeout: 15_000 })
  await expect(top(page).locator('.prize-card')).toHaveCount(1)
  await top(page).getByRole('button', { name: '再来一次' }).click()
  // Three draws were owned and one was used. Had the page sent a second request during the wait,
  // fewer than 2 would be left.
  await expect(top(page).getByRole('button', { name: /还有2次/ })).toBeVisible()
})

test('points take what the button says, and a purchase whose reply was lost is found by its prizes', async ({
  page,
  complaints,
}) => {
  const { user } = await loggedIn(page)
  // With no draws owned, the button leads to a purchase and not to a draw that is already paid
  // for.
  await ask(page, '/control/owned', { product_id: POOL, num: 0 })
  await page.goto(PAGE)
  await top(page).getByRole('button', { name: '单抽' }).click()
  await top(page).getByRole('checkbox').click()
  await top(page)
    .getByRole('radio', { name: /积分支付/ })
    .click()
  await page.route('**/store/product/buy', async (route) => {
    await route.fetch()
    await route.abort()
  })
  await top(page).getByRole('button', { name: '确认支付3900积分' }).click()
  await page.getByRole('button', { name: '查看记录' }).click()
  await expect(top(page).locator('.prize-card')).toHaveCount(1, { timeout: 10_000 })
  const users = await stateOf<Record<number, { total_point: number }>>(page, 'users')
  // 12,600 - 3900 + 5 = 8705. A purchase sent twice would have taken 3900 more.
  expect(Number(users[user.uid]!.total_point)).toBe(12_600 - 3900 + 5) // five come with the draw
  complaints.splice(0) // of the reply that was lost
})

test('what the server refuses is said at once, a blank is none to be glad of, and a progress prize is told once', async ({
  page,
}) => {
  await loggedIn(page)
  const product_id = 3504 // has blanks
  await ask(page, '/control/draws', { product_id, levels: ['空门'] })
  await ask(page, '/control/owned', { product_id, num: 3 })
  // Refuses one opening, then lets the next through. The button found by 还有3次 is tapped again
  // afterwards, so the refusal must not have cost a draw.
  const refusal = {
    path: `store/product/starCard/openAReward/${product_id}`,
    status: 400,
    message: '奖池维护中',
    times: 1,
  }
  await ask(page, '/control/force', refusal)
  await page.goto(`/pages/reward/reward?product_id=${product_id}`)
  const draw = top(page).getByRole('button', { name: /还有3次/ })
  await draw.click()
  await expect(page.getByText('奖池维护中')).toBeVisible()
  await expect(top(page).locator('.prize-reveal')).toHaveCount(0)

  // The handler below offers a prize whenever it is asked, so a second question would show the
  // prize again; the count must stay at 1.
  let asked = 0
  await page.route('**/openARewardProgress/*', (route) => {
    asked++
    return route.fulfill({ json: { status: 200, message: '', data: { image: 'x.png', store_name: '进度奖品' } } })
  })
  await draw.click()
  await expect(top(page).getByText('本次未抽中')).toBeVisible()
  await expect(top(page).getByText('以上奖品已放入仓库')).toHaveCount(0)
  await top(page).getByRole('button', { name: '再来一次' }).click()
  await expect(top(page).getByText('进度奖品')).toBeVisible()
  await top(page).getByRole('button', { name: '继续抽奖' }).click()
  await expect(top(page).getByRole('dialog')).toHaveCount(0)
  expect(asked).toBe(1)
})

test('who leaves before his prizes come out sees them when he is back', async ({ page }) => {
  await loggedIn(page)
  await page.goto('/pages/motordetail/carList?type=fan')
  const product = top(page).getByText('极昼新秀之星').first()
  await product.click()
  await top(page).getByRole('button', { name: '五连抽' }).click()
  await top(page).getByRole('checkbox').click()
  await top(page)
    .getByRole('radio', { name: /点券支付/ })
    .click()
  // The wait starts before the tap that leads to the response and is awaited later, so that a
  // quick answer is not missed.
  const opened = page.waitForResponse('**/openARewardAward/*')
  await page.route('**/openARewardAward/*', async (route) => {
    const response = await route.fetch()
    // With the sheet still open, going back would close the sheet instead of leaving the page.
    await expect(page.getByRole('dialog')).toHaveCount(0) // the purchase sheet has gone
    await page.goBack()
    // The page that asked has been left by now, so a failure to deliver the reply is ignored.
    await route.fulfill({ response }).catch(() => {})
  })
  await top(page)
    .getByRole('button', { name: /确认支付￥\d/ })
    .click()
  await opened
  // From here on an opening gets its answer directly; the handler would otherwise go back once
  // more.
  await page.unroute('**/openARewardAward/*')
  await product.click()
  await expect(top(page).locator('.prize-card')).toHaveCount(5, { timeout: 20_000 })
  // The reload has to ask for prizes and get its answer first. Without that wait, the check for no
  // reveal could pass before there was anything to show.
  await Promise.all([page.waitForResponse('**/openARewardAward/*'), page.reload()])
  await expect(top(page).getByText(/当前奖池/)).toBeVisible()
  await expect(top(page).locator('.prize-reveal')).toHaveCount(0)
})

test('who closes the sheet during a slow payment sees his prizes once it is answered', async ({ page }) => {
  await loggedIn(page)
  await page.goto(PAGE)
  await top(page).getByRole('button', { name: '五连抽' }).click()
  await top(page).getByRole('checkbox').click()
  await top(page)
    .getByRole('radio', { name: /点券支付/ })
    .click()
  const pay = top(page).getByRole('button', { name: /确认支付￥\d/ })
  let answer = () => {}
  const isPaid = new Promise<void>((done) =>
    page.route('**/order/create', async (route) => {
      const response = await route.fetch()
      // Reports that the server has taken the order. answer is set in the same run, before the
      // waiting test can go on, so the later call does release this reply.
      done()
      await new Promise<void>((goOn) => {
        answer = goOn
      })
      await route.fulfill({ response })
    }),
  )
  await pay.click()
  await isPaid
  await page.goBack()
  await expect(pay).toHaveCount(0)
  // The order exists but its reply is still held, so for these 3.5 s the page must go on saying
  // that the payment is under way and show no prizes.
  await page.waitForTimeout(3500) // the page looks for prizes in vain
  await expect(page.getByText('订单支付中')).toBeVisible()
  await expect(top(page).locator('.prize-reveal')).toHaveCount(0)
  answer()
  await expect(top(page).locator('.prize-card')).toHaveCount(5, { timeout: 20_000 })
})

test('a reload shows the draw to which the arrows have led', async ({ page }) => {
  await page.goto(PAGE)
  await top(page).getByRole('button', { name: '下一个' }).click()
  const name = top(page).getByRole('heading', { name: /金冠典藏/ })
  await expect(name).toBeVisible()
  // The page was opened with another product's id, so the choice made with the arrow has to
  // outlive the reload.
  await page.reload()
  await expect(name).toBeVisible()
})
