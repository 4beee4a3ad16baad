/*
 * Follows star value and invite codes through the club's pages, and checks when the list of ranks
 * stops loading. The shopping test carries one balance from coupon to goods, so its later sums
 * depend on the earlier purchases. The invite test works with two people's pages side by side, and
 * the rank tests change part of the server's replies while recording which pages are asked for.
 */
import { expect, loggedIn, openOrderPage, payOutside, stateOf, test, top } from './world'

const CLUB = '/pages/star_club'

/**
 * The part of a stored order that the test reads. goods minus pay is the reduction, in hundredths:
 * the coupon shown as 10.00 gives 1000.
 */
interface Order {
  goods: number
  pay: number
  state: string
}

test('star value buys a coupon that lowers a price, and goods that lie in the warehouse', async ({ page }) => {
  await loggedIn(page)
  await page.goto(`${CLUB}/reward/index`)
  const tasks = top(page).locator('.spend-task')
  await tasks.filter({ hasText: '累计消费100元' }).getByRole('button', { name: '领取' }).click()
  await expect(tasks.first().getByRole('button')).toHaveText('已领取')
  await top(page).getByRole('button', { name: '领取全部' }).click()
  await expect(top(page).getByRole('button', { name: '前往搓卡' })).toBeVisible()
  await top(page).getByRole('button', { name: '领取记录' }).click()
  await expect(top(page).getByText('累计消费100.00元，得0.50球员').first()).toBeVisible()

  await page.goto(`${CLUB}/star_club_home/star_club_home_exchange`)
  const purse = top(page).getByText('当前剩余球星值')
  await expect(purse).toContainText('1260')
  // The coupon takes 120 of 1260 and leaves 1140; the goods bought further down take 180 more and
  // leave 960.
  await top(page).locator('.coupon-ticket', { hasText: '全场券' }).getByRole('button', { name: '120兑换' }).click()
  await expect(page.getByRole('dialog')).toContainText('兑换成功')
  await expect(purse).toContainText('1140')
  await page.getByRole('button', { name: '前往查看' }).click()
  await expect(top(page)).toHaveAttribute('data-route', 'pages/home/home')

  await openOrderPage(page)
  await top(page).getByRole('button', { name: '增加' }).click({ clickCount: 2, delay: 300 })
  await expect(top(page).getByText('使用优惠券')).toContainText('10.00')
  await top(page).locator('.order-notes').getByRole('checkbox').nth(1).click()
  await page.getByRole('button', { name: '去支付' }).click()
  await page.getByRole('radio', { name: '支付宝' }).first().click()
  await payOutside(page, page.getByRole('button', { name: '立即支付' }), '已支付')
  const reductions = async () =>
    Object.values(await stateOf<Record<string, Order>>(page, 'orders'))
      .filter(({ state }) => state === 'paid')
      .map(({ goods, pay }) => goods - pay)
  // The order may turn to paid a while after the payment outside, so this polls. The array also
  // demands that there be exactly one paid order.
  await expect.poll(reductions).toEqual([1000])

  await page.goto(`${CLUB}/star_club_home/star_club_home_exchange?index=1`)
  await top(page).getByRole('button', { name: '磁吸卡砖 35PT 球星值专享版' }).click()
  await expect(top(page).locator('.goods-actions')).toContainText('我的球星值1140')
  await top(page).getByRole('button', { name: '球星值兑换' }).click()
  await page.getByRole('button', { name: '前往查看' }).click()
  await expect(top(page)).toHaveAttribute('data-route', 'pages/users/warehouse/warehouse')
  await top(page).getByRole('searchbox').fill('球星值')
  await top(page).getByRole('button', { name: '搜索' }).click()
  await expect(top(page).getByRole('heading', { name: '磁吸卡砖 35PT 球星值专享版' })).toBeVisible()
  await page.goBack()
  await expect(top(page).locator('.goods-actions')).toContainText('我的球星值960')
})

test('a friend binds an invite code, and stands in the list of whoever gave it', async ({ page, friend }) => {
  const guest = await friend('13900000001')
  await loggedIn(page)
  await page.goto(`${CLUB}/invite_newcomers/invite_newcomers_index`)
  const own = top(page).locator('.invite-code b')
  await expect(own).toHaveText(/\d/)
  const code = (await own.textContent())!
  await guest.goto(`${CLUB}/invite_newcomers/invite_code_bind`)
  // The unknown code goes first, to show that the form still works after a refusal. The two
  // answers differ, so the second check cannot pass on the note left by the first.
  for (const [typed, answer] of [
    ['12345678', '邀请码不存在'],
    [code, '绑定成功'],
  ] as const) {
    await top(guest).getByPlaceholder('请输入邀请码').fill(typed)
    await top(guest).getByRole('button', { name: '确定' }).click()
    await expect(guest.locator('.note')).toContainText(answer)
  }
  await guest.goto(`${CLUB}/invite_newcomers/invite_newcomers_index`)
  await expect(top(guest).locator('.inviter')).toContainText('拆卡的小满')
  // This page loaded its list before the friend was bound, so it has to load again.
  await page.reload()
  await expect(top(page).locator('.invitee-list')).toContainText('橘子汽水')
})

const ANOTHER = [{ rank: 1, avatar: '/img/card/a.svg', nickname: '新榜首', player_num: 9 }]
// Page 1 stays as the server sends it. If page 2 has an empty last list, loading ends there: 1, 2.
// If it has other people in it, the list is loaded once more from the start and then left alone:
// 1, 2, 1, 2.
for (const { later, last, asked } of [
  { later: 'say nothing of the last period', last: [], asked: [1, 2] },
  { later: 'are always of another week', last: ANOTHER, asked: [1, 2, 1, 2] },
]) {
  test(`ranks come to an end when their later pages ${later}`, async ({ page }) => {
    const pages: number[] = []
    await page.route('**/starClub/rankLst?*', async (route) => {
      const wanted = Number(new URL(route.request().url()).searchParams.get('page'))
      pages.push(wanted)
      const response = await route.fetch()
      const reply = await response.json()
      if (wanted > 1) reply.data.last_rank_list = last
      await route.fulfill({ response, json: reply })
    })
    await loggedIn(page)
    await page.goto(`${CLUB}/star_club_home/star_club_home_rank?index=1`)
    await expect(top(page).getByText('上周榜首')).toBeVisible()
    // Rows that arrive move the end of the list, so the scroll is repeated together with the check
    // until the expected pages have been asked for.
    await expect(async () => {
      await top(page).locator('.ranked-player').last().scrollIntoViewIfNeeded()
      expect(pages).toEqual(asked)
    }).toPass()
    // One request too many could still follow the match above, so the record is compared again
    // after a pause.
    await page.waitForTimeout(300)
    expect(pages).toEqual(asked)
    await expect(top(page).getByText('上周榜首')).toBeVisible()
  })
}
