/*
 * Takes a group of rounds from its first sale to its final draw, with a buyer, a friend and a
 * broadcaster each on a page of their own. The steps of the long test build on each other and
 * can't be reordered: rounds are sold, shown live and given results, then tickets change hands,
 * are entered for the final, and are drawn. `fill`, `record` and `enter` carry out the first three
 * of these, and `/control/` calls sell rounds and move the clock.
 */
import type { Page, Route } from '@playwright/test'
import { ask, expect, loggedIn, stateOf, test, top } from './world'

const BOX = 3001
const PAGE = `/pages/kun/eatkun?product_id=${BOX}`
const ADDRESS = { real_name: '林小满', province: '上海市', city: '直辖区', district: '徐汇区', detail: '漕溪路 1 号' }

const press = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true }).click()
/**
 * Sells out the round now on sale and gives back its number, so a caller can check which round
 * that was.
 */
const fill = (page: Page, product_id = BOX) =>
  ask<{ group_schedule_id: number }>(page, '/control/fillRound', { product_id }).then(
    (round) => round.group_schedule_id,
  )
const groups = async (page: Page) => {
  const boxes = await stateOf<
    { groups: { fleet_group_id: number; rounds: { group_schedule_id: number; keys: string[] }[] }[] }[]
  >(page, 'chickenBoxes')
  return boxes[0]!.groups
}

/** The merchant opens rounds on a live, one after the other. */
async function record(boss: Page, token: string, rounds: number[]) {
  // All calls share the broadcaster's token, and each has to finish before the next: the room's
  // number comes from the first one.
  const live = (call: string, data: object) => ask<{ room_id: number }>(boss, `/api/store/live/${call}`, data, token)
  const { room_id } = await live('createOrJoinRoom', { product_id: BOX, status: 1 })
  await live('startLive', { room_id, is_reconnection: 0 })
  for (const schedule_id of rounds) await live('startRecord', { room_id, schedule_id })
  await live('stopLive', { room_id })
}

async function enter(boss: Page, run: string, key: string, level: 'A赏' | '吃鸡票') {
  await boss.goto('/pages/users/live_open_card/open_live_list?pageType=1')
  await top(boss).locator('article', { hasText: run }).getByRole('button', { name: '录入结果' }).click()
  // Saving an empty form must only bring up a hint; the form stays open and is filled in below.
  await press(boss, '保存')
  await expect(boss.getByText('请选择获奖卡密')).toBeVisible()
  await top(boss)
    .getByRole('button', { name: /^获奖卡密/ })
    .click()
  await press(boss, key)
  await top(boss)
    .getByRole('button', { name: /^奖品类型/ })
    .click()
  await press(boss, level)
  // Only an `A赏` needs a prize picked as well; a ticket is complete without one.
  if (level === 'A赏') {
    await top(boss)
      .getByRole('button', { name: /^选择A赏奖品/ })
      .click()
    await top(boss).locator('.prize-picker button').first().click()
  }
  await press(boss, '保存')
  await boss.getByRole('button', { name: '确定' }).click()
  await expect(boss.getByText('已录入')).toBeVisible()
  // A result is final: with the save button gone, it can't be entered a second time.
  await expect(top(boss).getByRole('button', { name: '保存' })).toHaveCount(0)
}

test('a group runs from its first round to the final draw, and both tickets go to a friend', async ({
  page: ann,
  friend,
  complaints,
}) => {
  // One test plays the whole course, which takes far longer than a usual one.
  test.setTimeout(240_000)
  await loggedIn(ann)
  const [bob, boss] = await Promise.all([friend('13900000000'), friend('13600000000')])
  const { token } = await ask<{ token: string }>(boss, '/control/login', { phone: '13600000000' })
  const reader = await ask<{ token: string }>(bob, '/control/login', { phone: '13900000000' })
  await ask(bob, '/api/user/address/create', { ...ADDRESS, phone: '13900000000' }, reader.token)

  await test.step('the round on sale ends under her purchase sheet', async () => {
    await ann.goto(PAGE)
    await press(ann, '立即购买')
    await top(ann).getByRole('checkbox').click()
    await top(ann)
      .getByRole('radio', { name: /点券支付/ })
      .click()
    const pay = top(ann).getByRole('button', { name: /确认支付￥/ })
    await expect(pay).toBeEnabled()
    // The round sells out while her sheet is open and ready to pay. The payment must be refused,
    // and the sheet with its choices must close.
    await fill(boss)
    await pay.click()
    await expect(ann.getByText('本期已结束，请重新选择')).toBeVisible()
    await expect(top(ann).getByRole('radio')).toHaveCount(0)
  })

  const count = (await groups(ann)).length
  // Goes on selling until a new group appears, so that the test has one whose rounds are all
  // unsold.
  while ((await groups(ann)).length === count) await fill(boss) // the group before it
  const group = (await groups(ann)).at(-1)!
  const [first, ...others] = group.rounds
  // Builds the label shown for a round: with a `count` of 2, `run(1)` gives `03组-01期`. The fixed
  // zeros fit numbers of one digit.
  const run = (number: number) => `0${count + 1}组-0${number}期`

  await test.step('she buys the whole first round, and uncovers a key', async () => {
    await ann.goto(`${PAGE}&wechat_user=xiaoman`)
    await press(ann, '立即购买')
    // Takes every key of the round, so whichever key of it is looked at later is hers.
    await press(ann, '最大')
    await top(ann).getByRole('checkbox').click()
    await top(ann)
      .getByRole('radio', { name: /点券支付/ })
      .click()
    await top(ann)
      .getByRole('button', { name: /确认支付￥5\d\d/ })
      .click()
    const stack = top(ann).locator('.card-stack')
    await expect(stack).toBeVisible({ timeout: 10_000 })
    await stack.hover() // its page has slid in
    const { x, y } = (await stack.boundingBox())!
    await ann.mouse.move(x + 100, y + 200)
    await ann.mouse.down()
    // Moves 250 pixels to the right in eight steps, so the page sees a drag and not a single jump.
    await ann.mouse.move(x + 350, y + 200, { steps: 8 })
    await ann.mouse.up()
    await expect(top(ann).getByText(first!.keys[0]!)).toBeVisible()
    await press(ann, '订单详情')
    await expect(top(ann).getByText('待主播开卡')).toBeVisible()
  })

  await test.step('others buy the rest, and the broadcaster enters each result', async () => {
    // Also checks the order of sale: each call must sell out the next round of this same group.
    for (const round of others) expect(await fill(boss)).toBe(round.group_schedule_id)
    await record(
      boss,
      token,
      group.rounds.map((round) => round.group_schedule_id),
    )
    // A key names its teams with slashes between them; `A/B` gives `A` and `B`. The first is
    // entered as the winner, the second is the one a colleague enters.
    const [team = '', otherTeam] = first!.keys[0]!.split('/')
    // The server keeps the result but the page gets an error. `enter` still expects it to be shown
    // as entered, so the page must find out what was kept.
    const loseReply = async (route: Route) => {
      await route.fetch()
      await route.fulfill({ status: 500, body: '' })
    }
    await boss.route('**/inputScheduleLottery', loseReply, { times: 1 })
    await enter(boss, run(1), team, '吃鸡票')
    // Sends a different winner for the same round just before the page's own request goes on. The
    // earlier result stands, and the page has to show that one.
    const colleague = async (route: Route) => {
      const result = { ...route.request().postDataJSON(), ka_mi: otherTeam }
      await ask(boss, '/api/store/product/inputScheduleLottery', result, token)
      await route.continue()
    }
    await boss.route('**/inputScheduleLottery', colleague, { times: 1 })
    await enter(boss, run(2), team, 'A赏')
    await expect(top(boss).getByText(`获奖卡密${otherTeam}`)).toBeVisible()
    await enter(boss, run(3), team, 'A赏')
    await enter(boss, run(4), team, '吃鸡票')
  })

  await test.step('she has won two tickets, and gives one after the other away', async () => {
    await ann.goto(`/pages/users/kunorderdetail/index?id=${first!.group_schedule_id}`)
    const sent = () => ann.evaluate(() => localStorage.getItem('dev:sent') ?? '')
    const ids: string[] = []
    for (const gone of [1, 2]) {
      await press(ann, '赠送吃鸡票')
      await ann.getByRole('button', { name: '赠送', exact: true }).click()
      // `match` gives null while nothing has been sent; the `?.` turns that into undefined, and
      // the poll goes on.
      await expect.poll(async () => (await sent()).match(/card_key_gift_id=\w+/g)?.length).toBe(gone)
      ids.push((await sent()).match(/card_key_gift_id=\w+/g)!.at(-1)!)
      // The newest link is opened by the friend, which moves the ticket to him before the next one
      // is given away.
      await bob.goto(`/pages/user/index?${ids.at(-1)}`)
      await expect(bob.getByText('卡密已到账')).toBeVisible()
      await ann.reload()
      await expect(top(ann).getByText('(已送出)')).toHaveCount(gone)
    }
    await expect(top(ann).getByRole('button', { name: '赠送吃鸡票' })).toHaveCount(0)
  })

  await test.step('he joins in time, the others when it is over', async () => {
    await bob.goto('/pages/users/user_lucky_box/mine_lucky_box')
    await expect(top(bob).getByText('吃鸡票x2')).toBeVisible()
    await press(bob, '参与吃鸡')
    await expect(top(bob).getByText(/后自动参与/)).toBeVisible()
    await press(bob, '确认参与')
    await expect(top(bob).getByText('等待其他吃鸡票持有者确认参与')).toBeVisible()
    // Jumps 25 hours ahead, in seconds. He has confirmed by then, so the wait for the other
    // holders is over and only the draw is left.
    await ask(boss, '/control/clock', { ahead: 25 * 3600 })
    await bob.reload()
    await expect(top(bob).getByText('等待主播录入开奖结果')).toBeVisible()
  })

  await test.step('the final draw is made and published', async () => {
    await boss.goto('/pages/users/live_open_card/open_live_list?pageType=1')
    await top(boss)
      .locator('article', { hasText: `0${count + 1}组-吃鸡` })
      .getByRole('button', { name: '录入结果' })
      .click()
    await press(boss, '随机分配卡密')
    await boss.getByRole('button', { name: '确定' }).click()
    await top(boss)
      .getByRole('button', { name: /阿树收卡/ })
      .click()
    await expect(top(boss).locator('li p span')).toHaveCount(6)

    await bob.goto('/pages/users/user_lucky_box/mine_lucky_box?pageType=1')
    await press(bob, '吃鸡公示')
    await expect(top(bob).getByText('我的卡密')).toBeVisible()
    await expect(top(bob).locator('.ticket-teams')).toHaveCount(2)
    await ann.goto(PAGE)
    await press(ann, '卡密公示')
    await top(ann).getByRole('tab', { name: '吃鸡记录' }).click()
    await expect(top(ann).getByRole('button', { name: `0${count + 1}组`, exact: true })).toBeVisible()
    // Others see the winner's name only with its middle hidden.
    await expect(top(ann).getByText('阿***卡')).toBeVisible()
  })
  expect(complaints).toEqual([])
})

test('the last one to join a final that is drawn at once sees its results', async ({ page, complaints }) => {
  await loggedIn(page)
  // The numbers only count: two calls sell out the two rounds that were left.
  for (const _ of [9, 10]) await fill(page, 3002) // the last rounds of its group
  await ask(page, '/control/clock', { ahead: 3600 })
  await page.goto('/pages/users/user_lucky_box/mine_lucky_box')
  await press(page, '参与吃鸡')
  await press(page, '确认参与')
  // Joining completes the final, so the results must open right after the tap, with no waiting
  // page between.
  await expect(top(page).getByRole('heading', { name: '吃鸡公示' })).toBeVisible()
  await expect(top(page).locator('.ticket-teams').first()).toBeVisible()
  await page.goBack()
  // One step back leads to the list of boxes, not to the question whether to join.
  await expect(page).toHaveURL(/mine_lucky_box/)
  expect(complaints).toEqual([])
})
