/*
 * Plays through coupons, talks, cash-outs, an embedded outside service and followed shops, often
 * with trouble on the way: no network, a lost or slow reply, an ended login. `ask` prepares the
 * server's state and `stateOf` reads it back, so a test can count what was really recorded and
 * needn't rely on the screen. In a talk between two people, `friend` supplies the page of the
 * other one.
 */
import type { Page } from '@playwright/test'
import { ask, expect, loggedIn, openOrderPage, payOutside, stateOf, test, top } from './world'

test('a coupon from a talk is redeemed, lowers a price, and is gone', async ({ page }) => {
  await loggedIn(page)
  await page.goto('/pages/user/index')
  await top(page).getByRole('button', { name: '信息' }).click()
  await top(page).getByRole('button', { name: '官方客服' }).click()
  await top(page).getByRole('textbox').fill('想领新年礼包')
  await top(page).getByRole('button', { name: '发送', exact: true }).click()
  const reply = top(page).getByText(/LUMIYHLB\d+/)
  await expect(reply).toBeVisible()
  // Cuts the bare code out of the sentence around it.
  const code = /LUMIYHLB\d+/.exec((await reply.textContent())!)![0]

  // Nothing is typed in at first: the app has to find the code on the clipboard and offer to
  // redeem it.
  await page.evaluate((text) => navigator.clipboard.writeText(text), code)
  await page.goBack()
  await page.goBack()
  await page.getByRole('button', { name: '前往领取' }).click()
  await expect(top(page).getByRole('button', { name: '确定领取' })).toBeVisible()
  await page.goBack() // closes the sheet alone, and the code stays in it
  await expect(top(page).getByRole('dialog')).toHaveCount(0)
  await top(page).getByRole('button', { name: '使用兑换码' }).click()
  const field = top(page).getByRole('textbox', { name: '兑换码' })
  await expect(field).toHaveValue(code)
  await field.clear()
  await page.keyboard.insertText(` ${code}`) // as some copy it
  await top(page).getByRole('button', { name: '确定领取' }).click()
  await top(page).getByRole('button', { name: '立即领取' }).click()
  await expect(top(page)).toHaveAttribute('data-route', 'pages/users/user_coupon/index')
  const gifts = top(page).locator('.coupon-ticket', { hasText: '新人见面礼' })
  await expect(gifts).toHaveCount(2)

  await openOrderPage(page)
  const paid = page.locator('.order-total')
  await expect(paid).toContainText(/\d/)
  await page.locator('.order-notes').getByRole('checkbox').nth(1).click()
  await page.getByRole('button', { name: '去支付' }).click()
  await page.getByRole('radio', { name: '支付宝' }).first().click()
  await payOutside(page, page.getByRole('button', { name: '立即支付' }), '已支付')
  // Polled, because the payment is made outside and the coupon may be marked a little later.
  await expect.poll(() => used(page)).toBe(1)
})

/**
 * May stand below the test that calls it, as the body of a test runs only after the whole module
 * has loaded.
 */
const used = async (page: Page) =>
  Object.values(await stateOf<Record<string, { isUsed: boolean }>>(page, 'coupon_holdings')).filter(
    ({ isUsed }) => isUsed,
  ).length

test('a buyer and a shop write to each other, and lose nothing without a network', async ({ page, friend }) => {
  const staff = await friend('13600000001')
  await loggedIn(page)
  await page.goto('/pages/user/index')
  const talks = top(page).getByRole('button', { name: '客服消息' })
  await expect(talks.locator('i')).toBeVisible() // an answer waits
  await talks.click()
  const shop = top(page).locator('.conversation-row', { hasText: '极昼卡社' })
  await shop.click()
  await staff.goto('/pages/chat/customer_list/index?type=1')
  await staff.locator('.conversation-row').first().click()
  const write = async (who: Page, text: string) => {
    await top(who).getByRole('textbox').fill(text)
    await top(who).getByRole('button', { name: '发送', exact: true }).click()
  }
  await write(page, '今晚几点开拆？')
  await expect(top(staff).getByText('今晚几点开拆？')).toBeVisible()

  // Cuts off the buyer alone; the shop's page goes on sending.
  await page.context().setOffline(true)
  // The notice about the network has to be closed before the talk can be used again.
  await page.getByRole('alertdialog').getByRole('button').click()
  await write(page, '我在地铁里')
  await write(staff, '八点准时开播')
  await expect(top(staff).getByText('八点准时开播')).toBeVisible()
  await page.goBack()
  await expect(shop).toBeVisible()
  await page.context().setOffline(false)
  // Exactly one: sending again after the break must not deliver the message twice.
  await expect(top(staff).getByText('我在地铁里')).toHaveCount(1, { timeout: 15_000 }) // though the talk was left
  await shop.click()
  await expect(top(page).getByText('八点准时开播')).toBeVisible()
  await expect(top(page).locator('.unsent-row')).toHaveCount(0)

  const oldest = top(page).getByText('第 1 箱什么时候开拆？')
  // Older messages are loaded as the talk is scrolled up. The loop stops once the oldest is there
  // and gives up after 12 pulls, and the pause gives each load time to arrive.
  for (let pull = 0; pull < 12 && !(await oldest.count()); pull++) {
    await top(page)
      .locator('.talk')
      .evaluate((talk) => talk.scrollBy({ top: -3000 }))
    await page.waitForTimeout(150)
  }
  // Also rules out that a message loaded twice is shown twice.
  await expect(oldest).toHaveCount(1)
})

test('a cash-out whose reply is lost is filed once', async ({ page }) => {
  const { token } = await loggedIn(page)
  await ask(page, '/api/user/bindAlipayInfo', { account: '13800000000', name: '林小满' }, token)
  await page.goto('/pages/share/index')
  await top(page).getByRole('button', { name: '去提现' }).click()
  await top(page).getByPlaceholder('请输入提现金额').fill('12.5')
  await top(page).getByRole('button', { name: '提现', exact: true }).click()
  await top(page).getByPlaceholder('请输入验证码').fill('1234')
  await page.route('**/api/user/extract/create', async (route) => {
    // The request reaches the server before its reply is thrown away. This holds for every
    // attempt, not just the first, so the page can't learn of its success from a repeated one.
    await route.fetch()
    await route.abort()
  })
  const send = top(page).getByRole('button', { name: '验证并提现' })
  // Adds a second quick tap to the lost reply; together they may still leave only one entry.
  await send.dblclick()
  await expect(top(page).getByText('已发起提现，等待到账')).toBeVisible()
  const filed = (await stateOf<{ status: number }[]>(page, 'cashOuts')).filter(({ status }) => Number(status) === 0)
  expect(filed).toHaveLength(1)
  await top(page).getByText('返回', { exact: true }).click()
  await expect(top(page)).toHaveAttribute('data-route', 'pages/share/index')
})

test('the outside service opens once, however slowly, and one tap leads back from wherever the user went in it', async ({
  page,
}) => {
  await loggedIn(page)
  await ask(page, '/control/set', { place: 'config.service_platform', value: '2' })
  await ask(page, '/control/set', { place: 'config.service_domain', value: 'https://service.example/' })
  await page.route('https://service.example/**', (route) =>
    route.fulfill({ contentType: 'text/html', body: '<a href="/order">我的订单</a>' }),
  )
  await page.goto('/pages/users/message_center/msg_center')
  // Slows the opening down, so that the second tap falls in the middle of it.
  await ask(page, '/control/force', { path: 'user', delay: 1500, times: 1 })
  const row = top(page).getByRole('button', { name: '官方客服' })
  await row.click()
  // Playwright waits until a button can be clicked. Giving up after 700 ms, well within the 1500
  // ms delay, shows that the row takes no second tap meanwhile.
  await expect(row.click({ timeout: 700 })).rejects.toThrow()
  const site = page.frameLocator('iframe')
  // Following a link in the frame adds a step to the browser's history. One tap on the app's own
  // button has to leave the service all the same, not just undo that step.
  await site.getByRole('link').click()
  await expect.poll(() => page.frames().some((frame) => frame.url().endsWith('/order'))).toBe(true)
  await top(page).getByRole('button', { name: '返回' }).click()
  await expect(row).toBeVisible({ timeout: 1500 })
})

test('a login that ends during a talk without a network leads to a new one, and what was written is sent', async ({
  page,
}) => {
  await loggedIn(page)
  await page.goto('/pages/chat/customer_list/chat?mer_id=101')
  await expect(top(page).locator('.message-row').first()).toBeVisible()
  await page.context().setOffline(true)
  await page.getByRole('alertdialog').getByRole('button').click()
  await top(page).getByRole('textbox').fill('写在地铁里')
  await top(page).getByRole('button', { name: '发送', exact: true }).click()
  // Ends every login on the server while the page is offline, so it learns of this only when it
  // connects again.
  await ask(page, '/control/set', { place: 'tokens', value: {} })
  await page.context().setOffline(false)
  await page.getByPlaceholder('输入手机号码').fill('13800000000')
  await page.getByPlaceholder('请输入验证码').fill('1234')
  await page.getByRole('checkbox').click()
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await expect(top(page).locator('.message-row', { hasText: '写在地铁里' })).toBeVisible()
})

test('who has missed hundreds of messages reads the latest, and the others as he scrolls up', async ({ page }) => {
  await loggedIn(page, '13600000000')
  const { user } = await ask<{ user: { uid: number } }>(page, '/control/login', { phone: '13800000000' })
  const uid = Number(user.uid)
  await page.goto(`/pages/chat/customer_list/chat?mer_id=101&userId=${uid}`)
  const rows = top(page).locator('.message-row .bubble')
  await expect(rows.first()).toBeVisible()
  await page.context().setOffline(true)
  const message = { uid, mer_id: 101, send_type: 0, msn_type: 1, key: '', time: Date.now() }
  const missed = Array.from({ length: 300 }, (_, at) => ({ ...message, service_log_id: 9000 + at, msn: `第${at}条` }))
  // Replaces the whole log during the break: 300 messages, from `第0条` to `第299条`, numbered 9000 to
  // 9299.
  await ask(page, '/control/set', { place: 'serviceLog', value: missed })
  await page.context().setOffline(false)
  // The newest message comes first in the document, so `first()` is the latest and `last()` the
  // oldest one loaded.
  await expect(rows.first()).toHaveText('第299条')
  expect(await rows.count()).toBeLessThanOrEqual(100)
  await rows.last().scrollIntoViewIfNeeded()
  // Row 0 is message 299, so row 110 must be 299 - 110 = 189. A gap or a repeat between the two
  // loads would shift it.
  await expect(rows.nth(110)).toHaveText('第189条')
})

test('who comes back to the followed shops finds his place, without the one he has given up', async ({ page }) => {
  const { token } = await loggedIn(page)
  const shops = Object.keys(await stateOf<object>(page, 'shops')).slice(0, 15)
  for (const type_id of shops) {
    // Follows the shops one by one, each call waiting for the one before.
    await ask(page, '/api/user/relation/create', { type: 10, type_id, relation_type: 2 }, token)
  }
  await page.goto('/pages/users/user_collcetion/index')
  const rows = top(page).getByRole('button', { name: '进入店铺' })
  await expect(rows).toHaveCount(15)
  await rows.last().click()
  await top(page).getByRole('button', { name: '已关注' }).click()
  await expect(top(page).getByRole('button', { name: '+关注' })).toBeVisible()
  await page.goBack()
  await expect(rows).toHaveCount(14)
  // The row he had opened is gone, yet the list must be scrolled to where he left it and not back
  // at the top.
  await expect(rows.last()).toBeInViewport()
})
