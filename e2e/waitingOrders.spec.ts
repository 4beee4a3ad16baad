/*
 * Checks that an order left unpaid stays visible and is opened once its payment is reported, for
 * four kinds of purchase. Each kind cancels at the bank, reloads, buys again and is led back to
 * the same order, whose payment the server then learns of late. The clock and the delays are set
 * through `/control`, so the order of these steps matters. A last test closes the purchase before
 * its order is answered.
 */
import type { Page } from '@playwright/test'
import { ask, expect, loggedIn, payOutside, stateOf, test, top } from './world'

/**
 * Several buttons may match, and a click on more than one match would fail, so the first is taken.
 */
const tap = (page: Page, name: string | RegExp) => top(page).getByRole('button', { name }).first().click()

/** Draws are bought on pages of their own; `sees` tells that they are there. */
const KINDS = [
  { of: 'prize draws', at: '/pages/reward/reward?product_id=3501', buys: '五连抽', sees: /恭喜您获得|未抽中/ },
  { of: 'a team break', at: '/pages/motordetail/motordetail?product_id=3601', buys: '购买车票', sees: '已选 0/1' },
  { of: 'a chicken round', at: '/pages/kun/eatkun?product_id=3001', buys: '立即购买', sees: '滑开卡片，查看卡密' },
  { of: 'a blessing box', at: '/pages/prayingPet/praying_pet', buys: /^召唤助威团/, sees: '恭喜获得助威团' },
]

for (const { of, at, buys, sees } of KINDS) {
  test(`${of}: an order that isn't paid is kept in sight, and a late payment opens it`, async ({ page }) => {
    const { token } = await loggedIn(page)
    const isBox = of === 'a blessing box'
    // Uses up the free opening, so that the page's purchase has to be paid. The empty object still
    // counts as data, which makes `ask` send a POST.
    if (isBox) await ask(page, '/api/store/blessPet/firstFreeOpen', {}, token)
    await page.goto(at)
    const waiting = top(page).getByText(/待支付 ￥[\d.]+/)
    const orders = async () => Object.values(await stateOf<Record<string, { state: string }>>(page, 'orders'))

    await test.step('cancelled at the bank', async () => {
      await tap(page, buys)
      // The blessing box has no checkbox to tick, and its pay button carries no amount.
      if (!isBox) await top(page).getByRole('checkbox').click()
      await payOutside(page, top(page).getByRole('button', { name: isBox ? '立即支付' : /确认支付￥\d/ }), '取消支付')
      await page.getByRole('alertdialog').getByRole('button', { name: '取消' }).click()
      await expect(waiting).toBeVisible({ timeout: 15_000 })
      await expect(top(page).getByRole('dialog')).toHaveCount(0) // while a sheet closes, the browser may refuse to reload
      // A reload empties the page's memory, so the waiting order has to be found again from what
      // was kept.
      await page.reload()
      await expect(waiting).toBeVisible({ timeout: 15_000 })
    })
    await test.step('the next purchase leads to it, and the bank reports late', async () => {
      // The payment is reported 15 late, which leaves time to see the order still waiting although
      // the bank says 已支付.
      await ask(page, '/control/provider', { late: 15 })
      await tap(page, buys)
      await payOutside(page, top(page).getByRole('button', { name: '立即支付' }), '已支付')
      await page.getByRole('button', { name: '确定' }).click()
      await expect(waiting).toBeVisible({ timeout: 15_000 })
      await tap(page, '去支付')
      await tap(page, '立即支付')
      await expect(page.getByRole('alertdialog')).toContainText('若已付款，请稍候') // and it goes when the payment comes
      // 20 is more than the delay of 15, so the report falls due without a real wait.
      await ask(page, '/control/clock', { ahead: 20 })
      await expect(top(page).getByText(sees)).toBeVisible({ timeout: 15_000 })
      await expect(waiting).toHaveCount(0)
      // One entry also proves that buying again made no second order; two would give a list of two
      // states.
      expect((await orders()).map(({ state }) => state)).toEqual(['paid'])
    })
  })
}

test('who closes the purchase before its order is answered is shown the order', async ({ page }) => {
  await loggedIn(page)
  await page.goto('/')
  await page.goto('/pages/motordetail/motordetail?product_id=3601')
  await tap(page, '购买车票')
  await top(page).getByRole('checkbox').click()
  // The held answer leaves time to go back while the order is still being made.
  await ask(page, '/control/force', { path: 'order/create', delay: 1500, times: 1 })
  await tap(page, /确认支付￥\d/)
  await page.goBack()
  await expect(top(page).getByText(/待支付 ￥[\d.]+/)).toBeVisible({ timeout: 15_000 })
  await tap(page, '购买车票')
  await expect(top(page).getByRole('button', { name: '立即支付' })).toBeVisible()
  expect(Object.keys(await stateOf<object>(page, 'orders'))).toHaveLength(1)
})
