/*
 * Drives a browser through logging in, losing a login, and things that hang on one: unfinished
 * writing, a gift, a profile, an address. `screenOf` matches a page only while nothing covers it,
 * so what is expected of it also proves which page is on top. `logIn` fills in the code form
 * wherever a test is led to the login page. Trouble comes from two sides: `ask` changes what the
 * server does through `/control/` paths, and `page.route` holds or drops replies inside the
 * browser.
 */
import type { Page, Route } from '@playwright/test'
import { ask, expect, loggedIn, openOrderPage, test, top } from './world'

/**
 * Without a leading slash, as it is compared with `data-route`; `goto` needs one put before it.
 */
const LOGIN = 'pages/users/login/index'
const SETTINGS = 'pages/users/user_setting/index'
const PHONE = '13712345678'

/** A screen once it is on top. */
const screenOf = (page: Page, route: string) => page.locator(`.page:not(.covered)[data-route="${route}"]`)

/**
 * Needs the code form of the login page on top. It ends with the click and doesn't wait for the
 * outcome, so each caller has to check where the login led.
 */
async function logIn(page: Page, phone = PHONE) {
  const screen = screenOf(page, LOGIN)
  await screen.getByPlaceholder('输入手机号码').fill(phone)
  await screen.getByPlaceholder('请输入验证码').fill('1234')
  // This toggles the box, so it must still be unticked when the form is filled in.
  await screen.getByRole('checkbox').click()
  await screen.getByRole('button', { name: '登录', exact: true }).click()
}

test('login, real-name check and logout leave nothing personal behind', async ({ page, context }) => {
  // Keep these values unusual: they are searched for as plain substrings at the end, and a common
  // word would be found by chance.
  const secrets = [PHONE, 'marked-secret-77', '110101199003071238', '欧阳标记']
  const [phone, password, idNumber, name] = secrets as [string, string, string, string]
  const traces: string[] = []
  // The listeners come before the first `goto`, or the traces of the first load would be missed.
  page.on('console', (message) => traces.push(message.text()))
  // Decoded, because a Chinese name stands in an address as percent signs and would never match.
  // Only the address is kept: the body of a request has to carry what was typed.
  page.on('request', (request) => traces.push(decodeURIComponent(request.url())))
  page.on('framenavigated', (frame) => traces.push(decodeURIComponent(frame.url())))

  await page.goto(`/${SETTINGS}?from=menu`)
  // Nobody is logged in, so the settings give way to the login page. Their address is kept with
  // its query, and `?from=menu` is expected back after the login.
  const screen = screenOf(page, LOGIN)
  await screen.getByRole('button', { name: '密码登录' }).click()
  await screen.getByPlaceholder('输入手机号码').fill(phone)
  await screen.getByPlaceholder('填写您的登录密码').fill(password)
  // The first click fails on the missing tick. The second passes that check and fails on the
  // password, so by then the password has been through the whole login attempt.
  await screen.getByRole('button', { name: '登录', exact: true }).click()
  await expect(page.getByText('请勾选《服务协议》与《隐私条款》')).toBeVisible()
  await screen.getByRole('checkbox').click()
  await screen.getByRole('button', { name: '登录', exact: true }).click()
  await expect(page.getByText('账号或密码错误')).toBeVisible()

  // Leads from the password form back to the code form on the same page. The phone number has to
  // survive this, and so does the tick, as the login below doesn't set it again.
  await screen.getByRole('button', { name: '返回' }).click()
  await expect(screen.getByPlaceholder('输入手机号码')).toHaveValue(phone)
  await screen.getByRole('button', { name: '获取验证码' }).click()
  // While a new code can't be asked for, the button's name is a countdown such as `59s`, which is
  // what the pattern fits.
  await expect(screen.getByRole('button', { name: /^\d+s$/ })).toBeDisabled()
  await screen.getByPlaceholder('请输入验证码').fill('1234')
  await screen.getByRole('button', { name: '登录', exact: true }).click()
  await expect(page).toHaveURL(/user_setting\/index\?from=menu$/)

  const settings = screenOf(page, SETTINGS)
  await settings.getByRole('button', { name: '实名认证' }).click()
  const check = screenOf(page, 'pages/users/user_verified/verified_face')
  await check.getByPlaceholder('请输入您的姓名').fill(name)
  await check.getByPlaceholder('请输入您的身份证').fill(idNumber)
  await check.getByRole('button', { name: '开始人脸认证' }).click()
  // Expected on the settings page, so the real-name check must also have closed itself.
  await expect(settings.getByText('已认证')).toBeVisible()

  await settings.getByRole('button', { name: '退出登录' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(screen).toBeVisible()

  const reported = async () => await (await context.request.get('/control/state?place=events')).text()
  // Events may reach the server late. Without this wait the search below could run over an empty
  // list and prove nothing.
  await expect.poll(reported).toContain('client/open')
  // Spreading turns each storage into a plain object, so names of entries are searched as well as
  // their values.
  const stored = await page.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }]))
  const everything = [...traces, await reported(), stored].join('\n')
  // Compares the list of values found rather than a yes or no, so a failure shows which one was
  // left behind.
  expect(secrets.filter((secret) => everything.includes(secret))).toEqual([])

  await logIn(page)
  await expect(page).toHaveURL('/pages/home/home') // not the settings, which were left for good
})

test('many expired replies open one login page, and what is typed there stays', async ({ page }) => {
  // Holds one release function for each API request that is still waiting for its answer.
  const held: (() => void)[] = []
  const openings: string[] = []
  page.on('framenavigated', (frame) => frame.url().includes(LOGIN) && openings.push(frame.url()))
  // Runs before the page's own scripts, so the app starts out believing it has a login, which the
  // replies then deny.
  await page.addInitScript(() => localStorage.setItem('cache:LOGIN_STATUS_TOKEN', '{"value":"expired"}'))
  await page.route(
    ({ pathname }) => pathname.startsWith('/api/'),
    async (route) => {
      await new Promise<void>((release) => held.push(release))
      await route.fulfill({ json: { status: 410000, message: '请登录', data: null } })
    },
  )

  await page.goto('/pages/user/index')
  // At least seven requests are waiting here. `splice` takes out and answers five, which leaves
  // two or more in `held` to come in after the login page is open.
  await expect.poll(() => held.length).toBeGreaterThan(6)
  for (const release of held.splice(0, 5)) release()
  const phone = screenOf(page, LOGIN).getByPlaceholder('输入手机号码')
  // `fill` waits for its field, so the login page is open and has text in it before the other
  // replies are let go.
  await phone.fill(PHONE)

  // Listening starts before the release, or the event could pass unnoticed.
  const last = page.waitForEvent('requestfinished')
  for (const release of held) release()
  await last
  await page.waitForTimeout(300) // nothing may happen now
  await expect(phone).toHaveValue(PHONE)
  // Counted over both waves of replies: the late ones may neither open the page again nor reload
  // it.
  expect(openings).toHaveLength(1)
})

test('who closes the login before the reply comes is logged in where he went', async ({ page }) => {
  await page.goto('/pages/users/user_info/index')
  // The delay of a second leaves time to close the login page while its request is under way.
  await ask(page, '/control/force', { path: 'auth/smslogin', delay: 1000 })
  const reply = page.waitForResponse(/auth\/smslogin/)
  await logIn(page, '13800000000') // a newcomer would be greeted there
  await page.getByRole('button', { name: '关闭' }).click()
  await expect(page).toHaveURL(/pages\/home\/home/)
  // The reply has to be in before the pause, since only then could it wrongly lead him elsewhere.
  await reply
  await page.waitForTimeout(300) // nothing may happen now
  await expect(page).toHaveURL(/pages\/home\/home/)
  await page.getByRole('button', { name: '我的', exact: true }).click()
  // The number shows up only with a login, so the late reply was used although its page had gone.
  await expect(screenOf(page, 'pages/user/index').getByText(/^ID:/)).toBeVisible()
})

test('a page whose login has ended waits for its user, not for the next one', async ({ page }) => {
  await ask(page, '/control/force', { path: 'order/check', status: 410000, message: '请登录', times: 1 })
  await openOrderPage(page)
  // `PHONE` is not the number of the user whose order page it was. The page therefore stays
  // hidden, and the home page opens instead.
  await logIn(page)
  await expect(screenOf(page, 'pages/home/home')).toBeVisible()
})

test('what was being written when a login ended waits for its writer alone', async ({ page }) => {
  // Makes the next request to `path`, and only that one, be answered as if the login had ended.
  const end = (path: string) => ask(page, '/control/force', { path, status: 410000, message: '请登录', times: 1 })
  const CHAT = '/pages/chat/customer_list/chat?mer_id=101'
  // A locator is looked up anew at each use, so this one serves every visit to the talk, whichever
  // page is on top by then.
  const words = top(page).getByLabel('消息')
  await loggedIn(page)
  await page.goto(CHAT)
  // Typed but not sent, so it exists only as a draft, which has to outlive a login of somebody
  // else.
  await words.fill('地址写错了')

  await page.goto('/pages/users/refund/select')
  await top(page).getByRole('button', { name: /x5/ }).first().click()
  await page.getByRole('button', { name: /^仅退款/ }).click()
  await top(page)
    .getByRole('button', { name: /^商品件数/ })
    .click()
  await page.getByRole('button', { name: '3', exact: true }).click()
  await top(page)
    .getByRole('button', { name: /^退款原因/ })
    .click()
  await page.getByRole('button', { name: /不想要了/ }).click()
  await top(page)
    .getByPlaceholder(/^填写备注/)
    .fill('买多了')
  // The order was picked by its row, so its number is known only from the address of the form. The
  // login then ends exactly when the form is sent.
  await end(`order/refund/apply/${new URL(page.url()).searchParams.get('order_id')}`)
  await top(page).getByRole('button', { name: '申请退款' }).click()

  // The other user comes first. He must find neither the form nor the draft, which is why the
  // message field is expected empty.
  await logIn(page)
  await expect(screenOf(page, LOGIN)).toHaveCount(0)
  await page.goto(CHAT)
  await expect(words).toHaveValue('')
  await page.goto('/') // the open talk might ask once more
  await end('service/log')
  await page.goto(CHAT)

  // Now the writer returns. His login leads to the refund form with its note and its count of 3,
  // though it was the talk that sent the browser to the login page.
  await logIn(page, '13800000000')
  await expect(top(page).getByPlaceholder(/^填写备注/)).toHaveValue('买多了')
  await expect(top(page).getByRole('button', { name: /^商品件数/ })).toContainText('3')
  await page.goto(CHAT)
  await expect(words).toHaveValue('地址写错了')
})

test('pages whose figures got lost say that nobody knows them, and learn them once there is a network', async ({
  page,
}) => {
  await loggedIn(page)
  // Each row holds a route, what it shows without figures, and what it shows with them: `--可提现`
  // turns into something like `12.50可提现`. The first pattern must not fit a zero, which would pass
  // for a real figure.
  for (const [route, unknown, known] of [
    ['users/user_info/index', /昵称--/, /昵称拆卡的小满/],
    ['user/index', /--一番赏--车队--福盒--搓卡密/, /\d+一番赏\d+车队\d+福盒\d+搓卡密/],
    ['share/index', /--可提现/, /\d+\.\d\d可提现/],
    ['users/point_total/index', /--\s*积分明细/, /\d+\s*积分明细/],
    ['users/message_center/msg_center', /系统消息--/, /系统消息[^-]/],
  ] as const) {
    const lose = (lost: Route) => lost.abort()
    await page.route('**/api/**', lose)
    await page.goto(`/pages/${route}`)
    await expect(top(page)).toContainText(unknown)
    // Needs the very function given to `route`, or the requests would go on being dropped.
    await page.unroute('**/api/**', lose)
    // Going offline and back makes the browser fire its `online` event. The page has to ask again
    // on its own, as nothing here reloads it.
    await page.context().setOffline(true)
    await page.context().setOffline(false)
    await expect(top(page)).toContainText(known)
  }
})

test('a gift waits for a login and an address', async ({ page }) => {
  const { id } = await ask<{ id: string }>(page, '/control/gift', {})
  await page.goto(`/pages/user/index?giftid=${id}`)
  await logIn(page)
  // The gift stays unclaimed after the login, since there is no address to send it to.
  await page.getByRole('button', { name: '前往创建' }).click()
  await expect(page).toHaveURL(/user_address/)
  // The entry is JSON with the token under `value`. It lets the address be created by a direct
  // call instead of through the form.
  const token = await page.evaluate(() => JSON.parse(localStorage.getItem('cache:LOGIN_STATUS_TOKEN')!).value)
  const address = {
    address_id: 0,
    real_name: '小满',
    phone: PHONE,
    province: '浙江省',
    city: '杭州市',
    district: '西湖区',
  }
  await ask(page, '/api/user/address/create', { ...address, detail: '文三路 1 号', city_id: 0, is_default: 1 }, token)
  // The claim is made on the way back, without opening the link again.
  await page.goBack()
  await expect(page.getByText('领取成功')).toBeVisible()
  await expect(page).toHaveURL(/user\/index$/) // the next login comes back here, and must not claim it again
})

test('a newcomer from WeChat binds a phone, makes the profile his own, and leaves for good', async ({ page }) => {
  // The query chooses which WeChat user the login meets.
  await page.goto(`/${LOGIN}?wechat_user=newcomer`)
  const login = screenOf(page, LOGIN)
  await login.getByRole('checkbox').click()
  await login.getByRole('button', { name: '微信登录' }).click()
  const bind = screenOf(page, 'pages/users/login/bind_phone')
  await bind.getByPlaceholder('输入手机号码').fill(PHONE)
  await bind.getByPlaceholder('请输入验证码').fill('1234')
  await bind.getByRole('button', { name: '绑定', exact: true }).click()
  await expect(page).toHaveURL(/pages\/home\/home/)

  await page.goto('/pages/users/user_info/index')
  const profile = screenOf(page, 'pages/users/user_info/index')
  await profile.getByRole('button', { name: '昵称' }).click()
  const nickname = screenOf(page, 'pages/users/user_info/changeNickname')
  // Spaces are dropped inside the name as well as around it, while `&` has to get through
  // unharmed: ` 小 & 满 ` becomes `小&满`.
  await nickname.getByPlaceholder('请输入昵称').fill(' 小 & 满 ')
  await nickname.getByRole('button', { name: '保存' }).click()
  await expect(profile.getByText('小&满')).toBeVisible()

  await profile.getByRole('button', { name: '微信号' }).click()
  const wechatId = screenOf(page, 'pages/users/user_info/bindWechatNum').getByPlaceholder('请输入微信号')
  // The field drops Chinese characters at once. `小满` leaves nothing, and `小man_77` leaves
  // `man_77`.
  await wechatId.fill('小满')
  await expect(wechatId).toHaveValue('')
  await wechatId.fill('小man_77')
  await page.getByRole('button', { name: '保存' }).click()
  await expect(profile.getByText('man_77')).toBeVisible()

  await profile.getByRole('button', { name: '头像' }).click()
  // Waiting starts before the click that opens the chooser, or the event could be missed.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '相册' }).click()
  // A screenshot serves as the picture. Whatever its shape, the upload has to come out as a square
  // of 375 pixels.
  await (await chooser).setFiles({ name: 'wide.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await page.getByRole('button', { name: '确定' }).click()
  const avatar = profile.locator('img[src*="/uploads/"]')
  await expect(avatar).toBeVisible()
  // Reads the size of the image file itself; its size on the page would say nothing about the
  // upload.
  const size = await avatar.evaluate((image: HTMLImageElement) => [image.naturalWidth, image.naturalHeight])
  expect(size).toEqual([375, 375])

  await page.goto('/pages/users/user_account_cancel/index')
  const cancellation = screenOf(page, 'pages/users/user_account_cancel/index')
  await cancellation.getByPlaceholder('输入手机号码').fill(PHONE)
  await cancellation.getByPlaceholder('填写验证码').fill('1234')
  await cancellation.getByRole('button', { name: '申请注销' }).click()
  await expect(page.getByText('请先同意资源放弃资产申请')).toBeVisible()
  await cancellation.getByRole('checkbox').click()
  await cancellation.getByRole('button', { name: '申请注销' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(login).toBeVisible()
  // A full load, so the login must be gone from storage too and not just from memory.
  await page.goto('/pages/users/user_info/index')
  await expect(login).toBeVisible()
})

test('an address corrected on the way is the corrected one on the order, and none stands in a link', async ({
  page,
}) => {
  await openOrderPage(page)
  await top(page).getByText('林小满').click()
  const list = screenOf(page, 'pages/users/user_address_list/index')
  await list.getByRole('button', { name: '编辑' }).click()
  const editor = screenOf(page, 'pages/users/user_address/index')
  await expect(editor.getByPlaceholder('请输入姓名')).toHaveValue('林小满')
  await editor.getByPlaceholder('请输入姓名').fill('林大满 ')
  // The server does save the address, but the page sees a failed request. It must not take the
  // lost reply for a lost change.
  const lose = (route: Route) => route.fetch().then(() => route.abort())
  await page.route('**/user/address/create', lose, { times: 1 }) // the list of addresses tells
  await editor.getByRole('button', { name: '立即保存' }).click()
  await expect(list.getByText('林大满')).toBeVisible()
  await page.goBack()
  // The order page was open all the time and still has to show the new name.
  await expect(top(page).locator('.address-row')).toContainText('林大满')

  await page.goto('/pages/users/user_address_list/index?cartId=5')
  await list.getByText('林大满').click()
  // Coming from a cart, the choice travels in the link, which ends with the number of the address.
  await expect(page).toHaveURL(/order_pay\?.*addressId=\d+$/)
})
