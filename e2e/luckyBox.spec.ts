/*
 * Takes one purchase from the choice of boxes to a key in a friend's hands. The buyer's page meets
 * a refusal that is forced on the server, buys again with a random choice and gives a key away.
 * The friend's page then opens the gift by its id, which is read from the server state and put
 * into the address. The steps run in this order because the later ones live on what the earlier
 * ones leave there.
 */
import { ask, expect, loggedIn, stateOf, test, top } from './world'

interface Break {
  product_id: number
  product_type: number
  inviteGoal?: number
}

test('lucky boxes are bought, and one of their keys goes to a friend', async ({ page, friend }) => {
  await loggedIn(page)
  const breaks = Object.values(await stateOf<Record<string, Break>>(page, 'breaks.products'))
  const { product_id } = breaks.find(({ product_type, inviteGoal }) => product_type === 11 && inviteGoal)!
  await page.goto(`/pages/tear_down_card/fuhe/tear_down_card_fuhe_details?product_id=${product_id}&wechat_user=xiaoman`)

  await test.step('others take a chosen box: any other will do', async () => {
    const free = top(page).locator('.box-grid .free')
    await free.nth(0).click()
    await free.nth(3).click()
    await top(page).getByRole('button', { name: '立即购买' }).click()
    await expect(top(page).locator('.order-total')).toContainText(/\d/)
    await top(page).locator('.order-notes').getByRole('checkbox').nth(1).click()
    await top(page).getByRole('button', { name: '去支付' }).click()
    await top(page).getByRole('radio', { name: '点券支付' }).click()
    // Set just before the tap that sends the order. With times: 1 the refusal is used up by the
    // first order/create, so the random choice after it can succeed.
    await ask(page, '/control/force', { path: 'order/create', status: 230726, message: '选择的盒子已被抢', times: 1 })
    await top(page).getByRole('button', { name: '立即支付' }).click()
    // The wait starts before the click, as a request sent earlier than the wait would be missed.
    const [again] = await Promise.all([
      page.waitForRequest(/order\/create/),
      page.getByRole('button', { name: '随机选盒' }).click(),
    ])
    expect(again.postDataJSON()).toMatchObject({ is_random_select_fu_box: 1 })
    await expect(top(page)).toHaveAttribute('data-route', /box_new_open_card/)
  })

  await test.step('the order offers its keys', async () => {
    await page.goto('/pages/tear_down_card/fuhe/open_card_fuhe_list')
    await top(page).locator('.record-row').first().click()
    await top(page).getByRole('button', { name: '赠送卡密' }).click()
    await top(page).getByRole('checkbox').first().click()
    await top(page).getByRole('button', { name: /^赠送/ }).click()
    await page.getByRole('button', { name: '知道了' }).click()
    await expect(top(page).getByText('已选卡密：0')).toBeVisible()
  })

  // Takes the first gift in the state, so no older one may lie there.
  const [gift] = Object.keys(await stateOf<object>(page, 'gifts'))
  const other = await friend('13900000000')
  const { token } = await loggedIn(other, '13900000000')
  const address = { province: '上海市', city: '直辖区', district: '徐汇区', detail: '漕溪路 1 号' }
  await ask(other, '/api/user/address/create', { real_name: '阿树', phone: '13900000000', ...address }, token)
  await other.goto(`/pages/user/index?card_key_gift_id=${gift}`)
  await other.getByRole('button', { name: '前往查看' }).click()
  await top(other).getByRole('button', { name: '查看', exact: true }).click()
  // Given a list, toHaveText also checks the number of elements: exactly one key has arrived.
  await expect(top(other).locator('.key-tag')).toHaveText(['待拆卡'])
})
