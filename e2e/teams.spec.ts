/*
 * Takes one team break through a period that fills, one that nobody fills, and purchases or
 * choices whose replies are lost. Each test logs in, opens the same product and buys through the
 * helpers below, while `/control` requests move the clock, set the stock or force an error. All
 * people of a test share one world on the server, so what one page takes is gone for the others.
 * Where a reply is lost on purpose, `complaints` is emptied afterwards, because its fixture fails
 * the test on whatever is left.
 */
import type { Page, Route } from '@playwright/test'
import { ask, expect, loggedIn, test, top } from './world'

const TEAM = 3601 // six boxes, three of them sold
const PAGE = `/pages/motordetail/motordetail?product_id=${TEAM}`
const button = (page: Page, name: string | RegExp) => top(page).getByRole('button', { name })

/** Pays with the balance. */
async function payTicket(page: Page) {
  await button(page, '购买车票').click()
  await top(page).getByRole('checkbox').click()
  await top(page)
    .getByRole('radio', { name: /点券支付/ })
    .click()
  // The pattern wants a digit after ￥, so the tap waits until the button shows an amount.
  await button(page, /确认支付￥\d/).click()
}

/**
 * Ends with the choice still open, so callers can pick a box next. The test that loses the order's
 * reply uses `payTicket` alone, as its page doesn't come to the choice directly.
 */
async function buyTicket(page: Page) {
  await payTicket(page)
  await expect(button(page, '已选 0/1')).toBeVisible() // the page asks for a box
}

test('three people fill a period, and each is shown what he has won', async ({ page, friend }) => {
  await loggedIn(page)
  const second = await friend('13900000000')
  const third = await friend('13900000001')
  const people = [page, second, third]
  // They buy in turn: three boxes sold beforehand and these three tickets make six, so the period
  // is full only after the last round.
  for (const person of people) {
    await person.goto(PAGE)
    await expect(top(person).getByText('第12期')).toBeVisible()
    await buyTicket(person)
  }

  await test.step('a box goes to whoever takes it first', async () => {
    // A locator searches anew at each use, so the name is read once to hold both people to the
    // same box.
    const free = button(page, /号盒 可选/).first()
    const name = (await free.getAttribute('aria-label'))!.replace(' 可选', '')
    // Marking a box doesn't reserve it: both people mark this one, and the first to submit gets
    // it.
    await button(second, `${name} 可选`).click()
    await free.click()
    await button(page, '已选 1/1').click()
    await expect(page.getByText('选择成功')).toBeVisible()
    // The second page may or may not have heard of the loss yet, so a count of 0 or 1 passes, and
    // so does either message.
    await button(second, /^已选 [01]\/1/).click()
    await expect(second.getByText(/已被选走|请选满1个再进行提交/).first()).toBeVisible()
    await expect(button(second, `${name} 已售`)).toBeVisible()
    await button(second, '随机选盒').click()
    await button(second, '已选 1/1').click()
    await expect(second.getByText('选择成功')).toBeVisible()
    await expect(top(second).getByText(/您的盒号：/)).toBeVisible()
  })

  await test.step('the late one gets the last box, and all are opened', async () => {
    // The third person hasn't chosen. Moving the clock on ends the wait for him, and he gets the
    // box that is left.
    await ask(page, '/control/clock', { ahead: 120 })
    for (const person of people) {
      await expect(top(person).locator('.prize-card')).toHaveCount(1, { timeout: 20_000 })
    }
    const won = await Promise.all(people.map((person) => top(person).locator('.prize-card').innerText()))
    // A set drops duplicates: if two people were shown the same prize, its size would be 2.
    expect(new Set(won).size).toBe(3)
  })

  await button(page, '再来一次').click()
  await expect(top(page).getByText('第13期')).toBeVisible()
  await expect(button(page, /号盒 可选/)).toHaveCount(6)
  await page.reload()
  await expect(top(page).getByText('第13期')).toBeVisible()
  // A count of 0 passes at once, so the pause gives a reveal that wrongly plays again the time to
  // appear.
  await page.waitForTimeout(1500)
  await expect(top(page).locator('.prize-reveal')).toHaveCount(0)
  await button(page, '收藏').click()
  await expect(button(page, '已收藏')).toBeVisible()
  await button(page, '记录').click()
  await expect(top(page).locator('.period-draws li')).toHaveCount(6)
})

test('who looks for a ticket that got no answer comes back to choose its box', async ({ page, complaints }) => {
  await loggedIn(page)
  await page.goto(PAGE)
  const lose = async (route: Route) => {
    // The order reaches the server before the page is told 502. Without this fetch there would be
    // no ticket to come back to.
    await route.fetch()
    await route.fulfill({ status: 502, body: '' })
  }
  await page.route('**/api/order/create', lose, { times: 1 })
  await payTicket(page)
  await page.getByRole('button', { name: '查看记录' }).click()
  await expect(top(page)).toHaveAttribute('data-route', /user_join_cards/)
  await page.goBack()
  await expect(button(page, '已选 0/1')).toBeVisible()
  complaints.length = 0 // the lost answer
})

test('a period that nobody fills is paid back', async ({ page }) => {
  await loggedIn(page)
  await page.goto(PAGE)
  await buyTicket(page)
  // The whole block is repeated until it passes; the short inner timeout lets a failed round give
  // up early and load the page again.
  await expect(async () => {
    await page.goto('/pages/users/user_join_cards/index') // the sheet that closes may still take the browser one step back
    // Three sold boxes and this ticket make four of six, so two people are missing.
    await expect(top(page).locator('.running-draw')).toContainText('还差2人', { timeout: 3000 })
  }).toPass()
  await top(page).locator('.running-draw').click()
  await expect(top(page).getByText('第12期')).toBeVisible()

  await ask(page, '/control/clock', { ahead: 6 * 3600 })
  await expect(page.getByText('第12期取消发车，票款已退回')).toBeVisible({ timeout: 10_000 })
  await page.goBack()
  await top(page).getByRole('tab', { name: '已结束' }).click()
  // The `s` flag lets `.*` run across line breaks within the row.
  await expect(top(page).locator('.ended-row').first()).toContainText(/第12期.*已退款/s)
  const users = await ask<Record<string, { phone: string; now_money: string }>>(page, '/control/state', {
    place: 'users',
  })
  // The refund is checked in the server's own state too, as the exact text with two decimals.
  expect(Object.values(users).find(({ phone }) => phone === '13800000000')!.now_money).toBe('2888.00')
})

test('a choice whose reply was lost counts, and a sheet closes when its tickets are gone', async ({
  page,
  complaints,
}) => {
  await loggedIn(page)
  await page.goto(PAGE)
  await buyTicket(page)
  await button(page, '随机选盒').click()
  await page.route(
    '**/userSelectPit',
    async (route) => {
      // The choice is booked before the connection breaks, so the page has to find out by itself
      // that it counted.
      await route.fetch()
      await route.abort()
    },
    { times: 1 },
  )
  await button(page, '已选 1/1').click()
  await expect(page.getByText('选择成功')).toBeVisible()
  complaints.splice(0) // of the reply that was lost

  await button(page, '购买车票').click()
  await expect(button(page, /确认支付￥\d/)).toBeEnabled()
  await ask(page, '/control/team', { product_id: TEAM, left: 1 }) // enough for what he has chosen
  await ask(page, '/control/force', { path: 'order/create', status: 400, message: '优惠券已失效', times: 1 })
  await top(page)
    .getByRole('radio', { name: /点券支付/ })
    .click()
  // Set up before the tap, or the reply could pass unheard. It waits for the order's reply, then
  // for the next detail request, then for that one's answer.
  const reloaded = page
    .waitForResponse('**/order/create')
    .then(() => page.waitForRequest('**/smallTeamDetail/*')) // and not a poll's from before
    .then((request) => request.response())
  await button(page, /确认支付￥\d/).click()
  await expect(page.getByText('优惠券已失效')).toBeVisible()
  // The stock changes only after this reload; one that already saw no tickets could close the
  // sheet before the second payment is tapped.
  await reloaded
  await ask(page, '/control/team', { product_id: TEAM })
  await button(page, /确认支付￥\d/).click()
  await expect(page.getByText('库存不足')).toBeVisible()
  await expect(top(page).getByText('确认订单')).toHaveCount(0)
})
