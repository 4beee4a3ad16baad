/*
 * Follows the results of an opened break from the merchant's entry form to the buyer's collection,
 * and tries what can go wrong on the way: failed uploads, dropped pages, two editors at once, an
 * expired login. openBox prepares a sold and opened break by direct API calls, so the first test
 * spends its clicks on entering results. press and addPhoto work on the top screen of whichever
 * page they are given, which lets merchant, buyer and editors act side by side. The tests pick
 * their breaks by merchant and status from the stored state.
 */
import type { Page } from '@playwright/test'
import { ask, expect, loggedIn, stateOf, test, top } from './world'

/**
 * The file lives in memory, so setFiles needs nothing on disk.
 */
const PHOTO = {
  name: 'card.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg==',
    'base64',
  ),
}
const MERCHANT = 101

interface Break {
  product_id: number
  mer_id: number
  name: string
  status: number
  way: string
  keys: { code: string; sale: number }[]
}
const breaksOf = async (page: Page) => Object.values(await stateOf<Record<string, Break>>(page, 'breaks.products'))
/**
 * The exact match matters: as a substring, '发布' would also find '加入预发布', and Playwright refuses a
 * click on two matches.
 */
const press = (page: Page, name: string) => top(page).getByRole('button', { name, exact: true }).click()
/**
 * Searches the whole page and not just the top screen, unlike press.
 */
const confirm = (page: Page) => page.getByRole('button', { name: '确定' }).click()

async function addPhoto(page: Page, row = 0) {
  await top(page).getByRole('button', { name: '上传图片' }).nth(row).click()
  // The chooser event has to be awaited before the press that causes it, or it is missed.
  const chooser = page.waitForEvent('filechooser')
  await press(page, '从手机相册选择')
  await (await chooser).setFiles(PHOTO)
  // After a failed upload the sheet stays open until it is cancelled, as the first test does by
  // hand. Its cancel button disappearing therefore marks the end of a successful upload, and
  // callers can go on at once.
  await expect(top(page).getByRole('button', { name: '取消' })).toHaveCount(0)
}

/** A picture fills the screen, and the arrow above it leads back. */
async function lookAt(page: Page, name: string) {
  // The name is matched as a substring here, so a caller may pass just an ending such as '的照片'.
  await top(page).getByRole('button', { name }).first().click()
  await expect(top(page).getByRole('heading', { name: /^图片/ })).toBeVisible()
  await press(page, '返回')
  await expect(top(page).getByRole('button', { name }).first()).toBeVisible()
}

/** Somebody buys a share of the merchant's break, others the rest, and the box is opened live. */
async function openBox(buyer: Page, token: string, boss: string): Promise<Break> {
  // Takes a break that is still for sale and sold by shares; the non-null assertion makes the
  // later steps fail if the state holds none.
  const { product_id } = (await breaksOf(buyer)).find(
    ({ mer_id, status, way }) => mer_id === MERCHANT && status === 1 && way === 'share',
  )!
  const place = { province: '上海市', city: '直辖区', district: '徐汇区', detail: '漕溪路 1 号' }
  await ask(buyer, '/api/user/address/create', { real_name: '林小满', phone: '13800000000', ...place }, token)
  // The id of the new address is read back from the list, and the order below uses its first
  // entry.
  const { list } = await ask<{ list: { address_id: number }[] }>(buyer, '/api/user/address/lst', undefined, token)
  const wanted = { product_id: String(product_id), product_type: 9, product_attr_unique: '', cart_num: 1, is_new: 1 }
  const { cart_id } = await ask<{ cart_id: number }>(buyer, '/api/user/cart/create', wanted, token)
  // Paying from the balance needs no checkout page, so the whole purchase stays within API calls.
  const order = { cart_id: [cart_id], address_id: list[0]!.address_id, coupon: {}, pay_type: 'balance' }
  await ask(buyer, '/api/order/create', order, token)
  // Has to come after the buyer's own order, since it sells the remaining shares and would leave
  // none to buy.
  await ask(buyer, '/control/fill', { product_id })

  // These calls carry the merchant's token although they are sent from the buyer's page; the token
  // decides who is acting. The room_id of the first call is needed by those after it.
  const live = (call: string, data: object) => ask<{ room_id: number }>(buyer, `/api/store/live/${call}`, data, boss)
  const { room_id } = await live('createOrJoinRoom', { product_id, status: 1 })
  await live('startLive', { room_id, is_reconnection: 0 })
  await live('startRecord', { room_id, schedule_id: 0 })
  await live('stopLive', { room_id })
  // Read afresh, because the record found at the start is a snapshot from before the sale, and the
  // test needs the keys' current sale values.
  return (await breaksOf(buyer)).find((one) => one.product_id === product_id)!
}

test('what the box held is entered, published, and in the hands of its buyer', async ({
  page: boss,
  friend,
  complaints,
}) => {
  const { token } = await loggedIn(boss, '13600000000')
  const buyer = await friend('13800000000')
  const login = await ask<{ token: string }>(buyer, '/control/login', { phone: '13800000000' })
  const { product_id, name, keys } = await openBox(buyer, login.token, token)
  // A locator is looked up anew at each use, so this one still works after every return to the
  // list.
  const row = top(boss).locator('article', { hasText: name })

  await test.step('the winning key is chosen and photographed', async () => {
    await boss.goto('/pages/users/live_open_card/open_live_list?pageType=1')
    await row.getByRole('button', { name: '录入结果' }).click()
    await press(boss, '单人录入（常用）')
    await press(boss, '选择中奖卡密')
    await press(boss, '下一步')
    await expect(boss.getByText('需选择卡密')).toBeVisible()
    // A sale above 0 marks a key that somebody bought; an unsold one would have no owner to
    // receive the card.
    const { code } = keys.find(({ sale }) => sale > 0)!
    await top(boss).getByPlaceholder('搜索关键词').fill(code)
    await boss.keyboard.press('Enter')
    await top(boss).locator('tbody tr', { hasText: code }).first().click()
    await press(boss, '下一步')
    await press(boss, '加入预发布')
    await expect(boss.getByText('需补齐所有图片')).toBeVisible()
    // One upload gets a reply without any file data, which the page has to treat as a failure. The
    // count must still be 0 afterwards, and the retry reaches the real upload.
    await boss.route('**/uploads/', (route) => route.fulfill({ json: {} }), { times: 1 })
    await top(boss).getByRole('button', { name: '上传图片' }).click()
    const chooser = boss.waitForEvent('filechooser')
    await press(boss, '从手机相册选择')
    await (await chooser).setFiles(PHOTO)
    await expect(boss.getByText(/上传失败/)).toBeVisible()
    await press(boss, '取消')
    await expect(top(boss).getByText('已上传图片:0')).toBeVisible()
    await addPhoto(boss)
    await lookAt(boss, '查看大图')
    await press(boss, '保存草稿')
  })

  await test.step('the draft goes on, also after the phone has dropped the page', async () => {
    await press(boss, '返回')
    await press(boss, '返回')
    await confirm(boss)
    await press(boss, '返回')
    await row.getByRole('button', { name: '录入结果' }).click()
    await press(boss, '单人录入（常用）')
    await press(boss, '草稿继续')
    await press(boss, '下一步')
    await addPhoto(boss)
    await top(boss).getByRole('checkbox').click()
    // No draft is saved between the second photo and this reload. The expected count of 2 is the
    // drafted photo plus the one just added, so the page must have kept the second by itself.
    await boss.reload()
    await expect(top(boss).getByText('已上传图片:2')).toBeVisible()
    await press(boss, '加入预发布')
    await press(boss, '确定')
    await expect(top(boss).getByText('本期好卡')).toBeVisible()
    await lookAt(boss, '查看图片')
    await press(boss, '发布')
    await confirm(boss)
    await expect(row.getByRole('button', { name: '拆卡报告' })).toBeVisible()
  })

  await test.step('the buyer hears of it and has the card', async () => {
    await buyer.goto('/')
    await expect(top(buyer).getByRole('button', { name: '消息中心' }).locator('i')).toBeVisible()
    await buyer.goto('/pages/tear_down_card/my_open_card/open_card_list')
    await expect(top(buyer).locator('article', { hasText: name })).toContainText('获Hit卡')
    const held = await ask<{ product: { image: string } }[]>(buyer, '/api/user/store', undefined, login.token)
    // The answer is HTTP 200 with a failure in its body, and the request never reaches the server.
    // The page can't know that, so it must send the merchant to the list instead of reporting
    // success.
    expect(held.some(({ product }) => /^\/uploads\/\d+\.png$/.test(product.image))).toBe(true)

    await buyer.goto(`/pages/tear_down_card/tear_down_card_report?product_id=${product_id}`)
    // The card is both the buyer's own hit and, through the ticked checkbox, one of the best, so
    // it shows up in both sections. '1/2' is the first of its two photos.
    for (const title of ['我的中卡', '本期好卡']) {
      const card = top(buyer).locator('section', { hasText: title }).locator('.report-row')
      await expect(card.locator('.picture.shown img')).toHaveAttribute('src', /\/uploads\/\d+\.png/)
      await expect(card).toContainText('1/2')
    }
    await lookAt(buyer, '的照片')
  })

  await test.step('a change that never arrived is not told as published', async () => {
    await row.getByRole('button', { name: '更多' }).click()
    await press(boss, '更改报告')
    await confirm(boss)
    await press(boss, '选择中奖卡密')
    await press(boss, '下一步')
    await top(boss).getByRole('checkbox').click() // no longer one of the best
    await press(boss, '加入预发布')
    await press(boss, '确定')
    await boss.route('**/input*Lottery', (route) => route.fulfill({ json: { status: 500 } }), { times: 1 })
    await press(boss, '发布')
    await confirm(boss)
    await expect(boss.getByText('网络异常，请到拆卡列表查看是否已发布')).toBeVisible()
  })
  expect(complaints).toEqual([])
})

test('two editors share out the keys of one break', async ({ page: ann, friend }) => {
  await loggedIn(ann, '13600000001')
  const bob = await friend('13600000002')
  const { product_id } = (await breaksOf(ann)).find(({ mer_id, status }) => mer_id === MERCHANT && status === 2)!
  const tick = (page: Page, place: number) => top(page).getByRole('checkbox').nth(place)
  // The boxes have three states: 'true' for a key of one's own, 'false' for a free one and 'mixed'
  // for a key the other editor holds.
  const ticked = (page: Page, place: number, state: string) =>
    expect(tick(page, place)).toHaveAttribute('aria-checked', state)

  // Both lists are loaded before anybody ticks, so Bob's is out of date when he reaches for the
  // key Ann has taken.
  for (const page of [ann, bob]) {
    const query = `product_id=${product_id}&is_first=1&form_page_type=1&enter_type=2`
    await page.goto(`/pages/users/live_open_card/card_live_result?${query}`)
    await press(page, '选择中奖卡密')
    await ticked(page, 0, 'false')
  }
  await tick(ann, 0).click()
  await ticked(ann, 0, 'true')
  await tick(ann, 1).click()
  await ticked(ann, 1, 'true')
  await tick(bob, 0).click() // his list doesn't know yet
  await ticked(bob, 0, 'mixed')
  await tick(bob, 0).click()
  // Tapping a key held by the other asks first, and declining must leave it with its holder.
  await bob.getByRole('button', { name: '否' }).click()
  await ticked(bob, 0, 'mixed')
  await tick(bob, 2).click()
  await ticked(bob, 2, 'true')

  // Only Ann's page gets these altered replies, and for the rest of the test: empty image lists
  // become null, which her page has to count as no photo.
  await ann.route('**/getMySecret', async (route) => {
    const reply = await (await route.fetch()).json()
    for (const key of reply.data) if (!key.image?.length) key.image = null // as some servers write it
    await route.fulfill({ json: reply })
  })
  for (const page of [ann, bob]) await press(page, '下一步')
  // Ann's photo uploads, but storing it with the key is refused once. It stays on her page only
  // until her next change is stored.
  await ask(ann, '/control/force', { path: 'store/product/updateMySecret', status: 400, message: '系统繁忙', times: 1 })
  await addPhoto(ann, 1)
  await expect(ann.getByText('系统繁忙')).toBeVisible()
  // Registered before the actions, so that the reply they bring about isn't missed.
  const stored = ann.waitForResponse('**/getMySecret')
  await Promise.all([top(ann).getByRole('checkbox').first().click(), addPhoto(bob), stored]) // her photo goes along
  await expect(top(ann).getByText('已上传图片:1（共2)')).toBeVisible()
  await expect(top(bob).getByText('已上传图片:1（共1)')).toBeVisible()
  await press(bob, '加入预发布')
  await press(bob, '确定')
  // Ann's two keys and Bob's one make 3. Each of them stored one photo, so 3 - 2 = 1 key is still
  // without a picture.
  await expect(top(bob).getByText('已选择中卡卡密：3')).toBeVisible()
  await expect(top(bob).getByText('未传卡片图')).toHaveCount(1)
  await press(bob, '退出')
})

test('a login that ends in the middle takes no photos along', async ({ page }) => {
  await loggedIn(page, '13600000000')
  const { product_id } = (await breaksOf(page)).find(({ mer_id, status }) => mer_id === MERCHANT && status === 2)!
  await page.goto(`/pages/users/live_open_card/card_live_result?product_id=${product_id}&is_first=1&form_page_type=1`)
  await press(page, '选择中奖卡密')
  await top(page).getByRole('checkbox').first().click()
  await press(page, '下一步')
  await addPhoto(page)
  // A single reply says that the login is over. The login form must then appear, and logging in
  // must lead back to the same entry with its photo still counted.
  await ask(page, '/control/force', { path: 'store/product/openCardPreview', status: 410000, times: 1 })
  await press(page, '加入预发布')
  await press(page, '确定')
  await top(page).getByPlaceholder('输入手机号码').fill('13600000000')
  await top(page).getByPlaceholder('请输入验证码').fill('1234')
  await top(page).getByRole('checkbox').click()
  await press(page, '登录')
  await expect(top(page).getByText('已上传图片:1（共1)')).toBeVisible()
  await press(page, '加入预发布')
  await press(page, '确定')
  await press(page, '发布')
  await confirm(page)
  await expect(page).toHaveURL(/open_live_list/)
})
