/*
 * Plays one exchange from publishing to withdrawal with up to three people, each on a page of his
 * own in the same world. The steps build on each other: the listing must be released before
 * another can find it, wanted before the publisher can agree, and agreed on before either gets the
 * other's WeChat id. The ids are read from the clipboard, where the app's copy buttons put them.
 * The helpers act for the publisher unless they are given another page.
 */
import type { Route } from '@playwright/test'
import { expect, loggedIn, test, top } from './world'

const TITLE = '星河签字卡 求换同队新秀'

/** Two collectors find each other over a card: each learns how to reach the other, and only once both want it. */
test('a card is offered, wanted and agreed on', async ({ page, friend, complaints }) => {
  await loggedIn(page)
  // Names given as texts must match whole; otherwise 发布 would also find 撤销发布, and 收藏 would find
  // 已收藏. Patterns aren't bound by `exact`.
  const button = (name: string | RegExp, on = page) => top(on).getByRole('button', { name, exact: true })
  const offer = (on = page) => top(on).getByRole('button').filter({ hasText: TITLE })
  const copied = (on = page) => on.evaluate(() => navigator.clipboard.readText())

  await test.step('offer one of the own cards', async () => {
    await page.goto('/pages/user/index')
    await button('发布').click()
    await expect(top(page).locator('.title-bar h1')).toHaveText('卖出商品')
    await button('发布').click()
    await top(page).getByPlaceholder('搜索我的商品').fill('星河')
    await button('搜索').click()
    await button(/星河 签字卡/).click()
    const submit = button('提交审核')
    // Four characters, one short of the five that the message below asks for.
    await top(page).getByPlaceholder('请输入商品名称').fill('星河签字')
    await button(/商品分类/).click()
    await page.getByRole('dialog').getByRole('button', { name: '签字卡' }).click()
    await expect(submit).toBeDisabled()
    await top(page).getByRole('checkbox').click()
    await submit.click()
    await expect(page.getByText('商品名称最少5个字')).toBeVisible()
    await top(page).getByPlaceholder('请输入商品名称').fill(TITLE)
    // The server receives the product and only the reply is lost, so the offer has to turn up
    // under 审核中 without a second submission.
    const loseReply = async (route: Route) => {
      await route.fetch()
      await route.abort()
    }
    await page.route('**/publishProduct', loseReply, { times: 1 })
    await submit.click()
    await expect(top(page).locator('.title-bar h1')).toHaveText('卖出商品')
    await top(page).getByRole('tab', { name: '审核中' }).click()
    await expect(offer()).toContainText('审核中')
    complaints.length = 0 // the lost reply
  })

  // Takes the listing out of 审核中, so that it can be searched for and stands under 发布中 later.
  // `page.request` sends the page's cookies, world included.
  await page.request.post('/control/listing', { data: {} })
  const other = await friend('13900000000')

  await test.step('another wants it, and gives his WeChat id first', async () => {
    await other.goto('/pages/exchange_search/index')
    await button('全部', other).click()
    await other.getByRole('dialog').getByRole('button', { name: '签字卡' }).click()
    await top(other).getByPlaceholder('搜索交换社区').fill('求换')
    await button('参与最多', other).click() // which also closes the keyboard, and so searches
    await expect(top(other).locator('.listing-card')).toHaveCount(1)
    // Without a network the order already chosen stays pressed, a newly chosen one shows 加载失败, and
    // the card can be opened once the network is back.
    await other.context().setOffline(true)
    await other.getByRole('alertdialog').getByRole('button', { name: '确定' }).click()
    await expect(button('参与最多', other)).toHaveAttribute('aria-pressed', 'true')
    await button('最新发布', other).click()
    await expect(top(other).getByText('加载失败')).toBeVisible()
    await other.context().setOffline(false)
    await offer(other).click()
    // The first tap only leads to the form for the missing WeChat id; the wish itself is sent by
    // the second tap, after saving.
    await button('我想要', other).click()
    await other.getByRole('alertdialog').getByRole('button', { name: '前往' }).click()
    await top(other).getByPlaceholder('请输入微信号').fill('ashu_cards')
    await button('保存', other).click()
    await button('我想要', other).click()
    await expect(button('等待卖家应答', other)).toBeDisabled()
    // Wanting alone doesn't open the contact: the button is absent until the publisher has agreed.
    await expect(button('微信联系', other)).toHaveCount(0)
    await button('收藏', other).click()
    await expect(button('已收藏', other)).toBeVisible()
  })

  await test.step('the publisher agrees, and can write to him', async () => {
    await top(page).getByRole('tab', { name: '发布中' }).click()
    await offer().click()
    await button('查看参与').click()
    await expect(top(page).getByText('阿树收卡')).toBeVisible()
    await button('达成意向').click()
    await button('查看微信').click()
    await expect(page.getByText('复制成功')).toBeVisible()
    // The same id that the other typed into his form.
    expect(await copied()).toBe('ashu_cards')
  })

  await test.step('and he to the publisher', async () => {
    await other.goto('/pages/user/index')
    await button('想要', other).click()
    await top(other).getByRole('tab', { name: '达成意向' }).click()
    await offer(other).click()
    await expect(button('卖家已确认', other)).toBeVisible()
    await button('微信联系', other).click()
    await expect(other.getByText('已复制微信号')).toBeVisible()
    expect(await copied(other)).toBe('xiaoman_cards')
  })

  await test.step('what is withdrawn says so everywhere', async () => {
    const late = await friend('13900000001')
    // He opens the publisher's current page before the withdrawal, so his button is still enabled
    // afterwards and only his tap brings the news.
    await late.goto(page.url())
    await expect(button('我想要', late)).toBeEnabled()
    await button('撤销发布').click()
    await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).click()
    await expect(button('商品已下架')).toBeDisabled()
    await button('我想要', late).click()
    await expect(button('商品已下架', late)).toBeDisabled()
    await late.context().close()
    await page.goBack()
    await expect(offer()).toHaveCount(0)
    // The favourite saved earlier stays in the list and is marked as withdrawn, while the
    // publisher's own list drops the offer.
    await other.goto('/pages/users/user_collcetion/index')
    await top(other).getByRole('tab', { name: '交换' }).click()
    await expect(offer(other)).toContainText('已下架')
  })
})
