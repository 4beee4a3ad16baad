/*
 * Puts a made-up article in place of a stored one and reads it as a user would. The title is cut
 * after 20 characters, line breaks and links work, and neither the script nor the picture's
 * `onerror` may run.
 */
import { ask, expect, test, top } from './world'

const TITLE = '一二三四五六七八九十一二三四五六七八九十第二十一个字起不再显示'
const content = `
  <p>第一行<br/>第二行<BR/>第三行</p>
  <p><a href="">空链接</a> <a href="/pages/news_details/index?id=159">另一篇</a></p>
  <img src="x" onerror="window.harmed = true"><script>window.harmed = true</script>`
const store_info = { id: 7, image: '', store_name: '球星卡卡砖', price: '19.9', ot_price: '29' }

test('a rule text is read as it stands, and nothing in it can act', async ({ page, complaints }) => {
  await ask(page, '/control/force', {
    path: 'article/detail/1587',
    status: 200,
    data: { title: TITLE, content: { content }, store_info },
  })
  await page.goto('/pages/news_details/index?id=1587')
  await expect(top(page).locator('.title-bar h1')).toHaveText(TITLE.slice(0, 20))
  await expect(top(page).getByText('第一行第二行第三行')).toBeVisible()
  await expect(top(page).getByText('￥19.90')).toBeVisible()

  // A full page load would wipe this mark. Finding it at the end proves that the empty link, the
  // article link and the product link all stayed inside the running app.
  await page.evaluate(() => Object.assign(window, { stays: true }))
  await top(page).getByText('空链接').click()
  await top(page).getByText('另一篇').click()
  await expect(top(page).locator('.title-bar h1')).toHaveText('Lumivex 用户协议')
  await page.goBack()
  await top(page).getByText('查看商品').click()
  await expect(top(page)).toHaveAttribute('data-route', 'pages/goods_details/index')
  expect(await page.evaluate(() => ({ ...window }) as object)).toMatchObject({ stays: true })
  expect(await page.evaluate(() => 'harmed' in window)).toBe(false)
  complaints.length = 0 // the picture that isn't there
})
