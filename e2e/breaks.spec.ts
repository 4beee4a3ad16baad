/*
 * Tries input that comes too fast, too late or only halfway: a double tap on a purchase, a step
 * back while one is prepared, and a search that is typed but not sent.
 */
import { ask, expect, loggedIn, test, top } from './world'

test('a second quick tap on the buy button buys nothing from the sheet that opens', async ({ page }) => {
  await loggedIn(page)
  await page.goto('/pages/tear_down_card/tear_down_card_details?product_id=1004')
  await expect(top(page).getByText('购买记录')).toBeAttached()
  const button = top(page).getByRole('button', { name: '立即购买' })
  // Runs inside the page to look at every frame while the sheet slides in. The button's place is
  // measured before the click; if another button came to lie under its middle, a second tap would
  // press that one.
  const meetsButton = await button.evaluate(async (buy: HTMLElement) => {
    const { x, y, width, height } = buy.getBoundingClientRect()
    const frame = () => new Promise(requestAnimationFrame)
    const opening = () => document.querySelector('.popup-enter-active')
    buy.click()
    while (!opening()) await frame()
    let meets = false
    for (; opening(); await frame()) {
      meets ||= Boolean(document.elementFromPoint(x + width / 2, y + height / 2)?.closest('button'))
    }
    return meets
  })
  expect(meetsButton).toBe(false)
  // With the sheet open, the last button of this name is the sheet's.
  await button.last().click()
  await expect(top(page)).toHaveAttribute('data-route', /tear_down_card_order/)
})

test('who goes back while a purchase is prepared stays where he went', async ({ page }) => {
  await loggedIn(page)
  await page.goto('/')
  await top(page).locator('.product-card', { hasText: '随机球员' }).first().click()
  await expect(top(page).getByText('购买记录')).toBeAttached()
  await ask(page, '/control/force', { path: 'user/cart/create', delay: 1000, times: 1 })
  const answered = page.waitForResponse(/cart\/create/)
  await top(page).getByRole('button', { name: '立即购买' }).click()
  await page.goBack()
  await expect(top(page)).toHaveAttribute('data-route', 'pages/home/home')
  // Half a second is less than the reply's delay, so the notice must go with the step back.
  await expect(page.getByText('加载中')).toBeHidden({ timeout: 500 })
  await answered
  await page.waitForTimeout(300)
  await expect(top(page)).toHaveAttribute('data-route', 'pages/home/home')
})

test("a checklist's pages belong to what was searched, not to what is being typed", async ({ page }) => {
  await page.goto('/pages/tear_down_card/tdc_details_carmi_list?product_id=1001')
  const [pager, field] = [page.locator('.page-turner .number'), page.getByPlaceholder('搜索关键词')]
  await expect(pager).toHaveText('1/16')
  await field.fill('签字')
  // Still `2/16`: turning pages ignores the typed word until Enter sends it.
  await page.getByRole('button', { name: '下一页' }).click()
  await expect(pager).toHaveText('2/16')
  await field.press('Enter')
  await expect(pager).toHaveText('1/1')
  await expect(page.locator('.checklist-table tbody tr').first()).toContainText('签字')
})
