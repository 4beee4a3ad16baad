import { expect, test } from './world'

test('the home tab offers a copied coupon code, and a category that failed loads when one comes back', async ({
  page,
}) => {
  let fails = true
  await page.route('**/getIndexProductList*', (route) => (fails ? route.abort() : route.continue()))
  await page.goto('/')
  await page.evaluate(() => navigator.clipboard.writeText('YHQ1234567890123'))
  await page.reload()
  await expect(page.getByText('识别到优惠券码')).toBeVisible()
  await page.getByRole('button', { name: '取消' }).click()

  const category = (name: string) => page.locator('.home-strip').getByRole('button', { name })
  await category('搓卡密').click()
  await expect(page.getByText('加载失败')).toBeVisible()
  await category('原盒').click()
  fails = false
  await category('搓卡密').click()
  await expect(page.locator('.van-swipe-item:nth-child(2) .product-card').first()).toBeVisible()
})
