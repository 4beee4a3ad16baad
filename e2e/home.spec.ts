import { ask, expect, test } from './world'

test('a category that failed loads when one comes back; a copied passphrase leads to its break', async ({ page }) => {
  let fails = true
  await page.route('**/getIndexProductList*', (route) => (fails ? route.abort() : route.continue()))
  await page.goto('/')
  const category = (name: string) => page.locator('.home-strip').getByRole('button', { name })
  await category('搓卡密').click()
  await expect(page.getByText('加载失败')).toBeVisible()
  await category('原盒').click()
  fails = false
  await category('搓卡密').click()
  await expect(page.locator('.van-swipe-item:nth-child(2) .product-card').first()).toBeVisible()

  const [product] = await ask<{ product_id: number }[]>(page, '/api/store/product/openCardLst?page=1&limit=1')
  const words = `看看这个 #${product!.product_id}# 复制整段打开Lumivex`
  await page.evaluate((text) => navigator.clipboard.writeText(text), words)
  await page.reload()
  await expect(page.getByText('识别到商品口令')).toBeVisible()
  await page.getByRole('button', { name: '查看详情' }).click()
  await expect(page).toHaveURL(new RegExp(`product_id=${product!.product_id}$`))
})
