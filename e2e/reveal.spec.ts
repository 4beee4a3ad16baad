/*
 * Checks the reveal screen with touch events and fixed replies: a flick and a quick tap must turn
 * the second card, and going back from the film must reach the grid of all cards. The replies are
 * set before the article is opened, whose link leads to the reveal.
 */
import { ask, expect, loggedIn, test, top } from './world'

const REVEAL = '/pages/tear_down_card/my_open_card/box_new_open_card?num=5&product_id=1001&order_id=1&pay_type=1'
const keys = ['甲', '乙', '丙', '丁', '戊'].map((name, secret_id) => ({
  secret_id,
  secret_name: name,
  player_chinese_name: name,
  team_image: [],
  shake: 0,
  special_effects: secret_id ? '' : 'TEAM',
}))

test('a tap right after a flick turns the card, and back leads from the film to all cards', async ({ page }) => {
  await loggedIn(page)
  const content = { content: `<a href="${REVEAL}">揭晓</a>` }
  const replies = {
    'article/detail/1': { title: '', content },
    'store/product/rubbingOpenCardInfo': { carmi_num: keys.length, carmi_list: keys },
    'store/product/rubbingOpenCardTeamInfo': { carmi_num: 1, carmi_list: keys.slice(0, 1) },
  }
  for (const [path, data] of Object.entries(replies)) await ask(page, '/control/force', { path, status: 200, data })
  await page.goto('/pages/news_details/index?id=1')
  await top(page).getByText('揭晓').click()
  await expect(top(page).getByText('点击卡片解锁卡密')).toBeVisible()
  await page.waitForTimeout(700) // the cards are dealt

  const finger = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number, y = 300) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: x === undefined ? [] : [{ x, y }] })
  await touch('touchStart', 280)
  // Five moves of 36 px, 12 ms apart, take the finger from x = 280 to 100, drifting 25 px down as
  // a real thumb would.
  for (let way = 1; way <= 5; way++) {
    await touch('touchMove', 280 - way * 36, 300 + way * 5)
    await page.waitForTimeout(12)
  }
  await touch('touchEnd')
  await page.waitForTimeout(100)
  await touch('touchStart', 187)
  await touch('touchEnd')
  // '乙' is the second key: the flick moved on by one card, and the tap 100 ms later was not
  // swallowed.
  await expect(top(page).locator('.key-lines')).toContainText('乙')

  await top(page).getByRole('button', { name: '全部开启' }).click()
  await expect(page.getByRole('button', { name: /^跳过/ })).toBeVisible()
  await page.goBack()
  await expect(top(page)).toHaveAttribute('data-route', /open_card_grid_list/)
  await expect(top(page).getByRole('button', { name: '球队卡' })).toBeVisible()
})
