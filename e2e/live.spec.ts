/*
 * Plays live broadcasts through with several phones at once: one account goes on air, others
 * watch, and the tests check that pictures, chat, recording and the end reach the right ones. Each
 * phone is a page of its own, so the order of steps across pages matters, and a viewer must be in
 * the room before he can see what happens there. Pictures are judged by width times playing time,
 * which stays zero for a video that has no picture or hasn't moved. Lost replies, silent sockets
 * and failed requests are made by routes, most of which act once and then let the traffic through.
 */
import type { Page } from '@playwright/test'
import { ask, expect, loggedIn, test, top } from './world'

const BREAK = '选秀夜'
/**
 * A viewer's address for one break: the shared link with product 1011 leads here, and the tests
 * also open it directly.
 */
const ROOM = '/pages/live/room/live_room?pageType=1&roomType=1&productId=1011&mer_id=101'

/**
 * It returns once the key is pressed, and doesn't wait for the words to arrive anywhere.
 */
const say = async (page: Page, text: string) => {
  await top(page).getByPlaceholder('说点什么').fill(text)
  await page.keyboard.press('Enter')
}

/**
 * Goes from the list to the room, through the question in between. The first entry that contains
 * the name is taken, so a part of a title is enough. Going on air is left to the caller.
 */
async function openLive(page: Page, name = BREAK) {
  await page.goto('/pages/users/live_open_card/open_live_list')
  await top(page).locator('article', { hasText: name }).first().getByRole('button', { name: '直播开卡' }).click()
  await page.getByRole('button', { name: '确定' }).click()
}

/** A picture that moves, and not a still one. */
const sees = (page: Page) =>
  expect
    .poll(
      () =>
        top(page)
          .locator('video')
          .evaluate((video: HTMLVideoElement) => video.videoWidth * video.currentTime),
      {
        timeout: 60_000,
      },
    )
    .toBeGreaterThan(0)

test('a break is opened live before two viewers, and its recording stays', async ({
  page: boss,
  friend,
  complaints,
}) => {
  test.setTimeout(540_000)
  // Each viewer has a context of his own, so one can lose the network without the others.
  const [first, second] = await Promise.all([friend('13800000000'), friend('13900000000')])
  const everybody = [boss, first, second]
  await loggedIn(boss, '13600000000')

  await test.step('the broadcaster goes on air from his list', async () => {
    await openLive(boss)
    await top(boss).getByRole('button', { name: '开启直播并录制' }).click()
    await expect(top(boss).getByText('录像中')).toBeVisible()
  })

  await test.step('the viewers see him, are greeted and counted', async () => {
    await second.goto('/#/pages/live/index?product_id=1013') // as one that is over was shared
    await expect(second).toHaveURL(/live_playback\?pageType=1&productId=1013&video_url=/)
    await first.goto('/#/pages/live/index?product_id=1011')
    await expect(first).toHaveURL(/live_room\?pageType=1&roomType=1&productId=1011&mer_id=101$/)
    await sees(first)
    await second.goto(ROOM)
    // The first viewer is already inside and has a picture, or he would miss the greeting of the
    // second.
    await expect(top(first).locator('.join-banner')).toContainText('阿树收卡加入直播间')
    await sees(second)
    // The broadcaster counts as well: he and two viewers make three.
    for (const page of everybody) await expect(top(page).getByText('3 观看')).toBeVisible()
  })

  await test.step('all chat, but not about everything', async () => {
    await say(first, '今晚有金折吗')
    for (const page of everybody) await expect(top(page).getByRole('log')).toContainText('拆卡的小满：今晚有金折吗')
    // The check starts before the words are sent and is awaited together with them. Started
    // afterwards, it might look when the message has gone.
    const refused = expect(second.getByText('内容包含敏感词')).toBeVisible() // it doesn't stand for long
    await Promise.all([refused, say(second, '便宜卡，加微信')])
    await expect(top(first).getByRole('log')).not.toContainText('便宜卡')
  })

  await test.step('after a lost network the chat goes on', async () => {
    await second.context().setOffline(true)
    await second.context().setOffline(false)
    await expect(top(second).getByText('3 观看')).toBeVisible()
    // Words sent before the connection is back may be lost, so they are said again until they
    // arrive. The short limit inside makes the next try come soon; a message that arrives twice
    // does no harm.
    await expect(async () => {
      await say(second, '我回来了')
      await expect(top(first).getByRole('log')).toContainText('我回来了', { timeout: 2000 })
    }).toPass()
  })

  await test.step('on a second phone he only watches, and a colleague learns who is on air', async () => {
    const [other, colleague] = await Promise.all([friend('13600000000'), friend('13600000001')])
    await other.goto(ROOM)
    await sees(other)
    // Still three, so a second phone of the same account doesn't add to the count.
    await expect(top(other).getByText('3 观看')).toBeVisible()
    await other.context().close()
    await openLive(colleague)
    await expect(top(colleague).getByText('极昼店长正在直播')).toBeVisible()
    await expect(top(colleague).getByText('请注意当前直播未开启录制')).toHaveCount(0)
    await colleague.context().close()
  })

  await test.step('he reconnects, and his viewers stay', async () => {
    await top(boss).getByRole('button', { name: '重连' }).click()
    // The page has a button of the same name, and the one of the question comes after it in the
    // document.
    await boss.getByRole('button', { name: '重连' }).last().click()
    await expect(boss).toHaveURL(/isRetry=1/)
    await expect(top(boss).getByText('录像中')).toBeVisible()
    for (const page of [first, second]) await sees(page)
  })

  await test.step('only he ends it, and then for all, also for who was out of reach', async () => {
    // He is cut off before the end, so he can't receive the news when it is sent and must learn it
    // on his return.
    await second.context().setOffline(true)
    await top(boss).getByRole('button', { name: '返回' }).click()
    // While it is recorded, going back brings just a notice. The recording has to be ended first;
    // after that, going back asks whether to end the live.
    await boss.getByRole('button', { name: '知道了' }).click()
    await top(boss).getByRole('button', { name: '结束' }).click()
    await boss.getByRole('button', { name: '结束并保存' }).click()
    await expect(top(boss).getByText('请注意当前直播未开启录制')).toBeVisible()
    await top(boss).getByRole('button', { name: '返回' }).click()
    await boss.getByRole('button', { name: '确认' }).click()
    await expect(top(boss).getByRole('heading', { name: '直播结束' })).toBeVisible()
    await second.context().setOffline(false)
    for (const page of everybody) await expect(top(page).getByRole('heading', { name: '直播结束' })).toBeVisible()
    // No video element may be left on the broadcaster's page once the live is over.
    await expect(boss.locator('video')).toHaveCount(0)
  })

  await test.step('the recording plays, and follows the finger', async () => {
    await first.goto('/pages/liveHomeList/live_home_list')
    await top(first).getByRole('tab', { name: '拆卡回放' }).click()
    // Counting starts at zero, so this is the third list.
    await top(first).locator('.van-swipe-item').nth(2).locator('.live-card', { hasText: BREAK }).click()
    await sees(first)
    const bar = top(first).locator('.seek-bar > div')
    const { width, height } = (await bar.boundingBox())!
    // A tap at three quarters of the bar jumps to three quarters of the recording: one of 24
    // seconds goes to 18, which is past the 17 below.
    await bar.tap({ position: { x: width * 0.75, y: height / 2 } })
    await expect
      .poll(() => first.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime))
      .toBeGreaterThan(17)
  })
  expect(complaints).toEqual([])
})

test('neither a lost reply nor another phone costs a break its live', async ({ page: boss, friend, complaints }) => {
  test.setTimeout(300_000)
  const viewer = await friend('13800000000')
  await loggedIn(boss, '13600000000')
  await boss.route(
    '**/api/store/live/startRecord',
    async (route) => {
      // The request does reach the server, so the recording begins there, and just the reply is
      // replaced by an error. The broadcaster's phone then believes in a failure that didn't
      // happen.
      await route.fetch()
      await route.fulfill({ json: { status: 500, message: '系统繁忙', data: null } })
    },
    { times: 1 },
  )
  // The second phone of the same account enters before the live begins, and so still offers to
  // start it.
  const other = await friend('13600000000')
  await openLive(other)
  await expect(top(other).getByRole('button', { name: '开启直播并录制' })).toBeVisible()
  await openLive(boss)
  await top(boss).getByRole('button', { name: '开启直播并录制' }).click()
  await boss.getByRole('button', { name: '退出房间' }).click()
  await viewer.goto(ROOM)
  // He comes back without starting anew: the recording must be found running, as nobody taps the
  // start button again.
  await openLive(boss)
  await expect(top(boss).getByText('录像中')).toBeVisible()
  await sees(viewer)

  await top(other).getByRole('button', { name: '返回' }).click() // he hasn't begun on this one
  // Entering again, this phone takes the live over. The first one becomes a viewer, as its address
  // shows, and must get the picture like the others.
  await openLive(other)
  await expect(top(other).getByText('录像中')).toBeVisible()
  await expect(boss).toHaveURL(/roomType=1/)
  for (const page of [boss, viewer]) await sees(page)
  expect(complaints).toEqual([])
})

test('a round is recorded on a slow network, and goes on after a minute without any', async ({
  page: boss,
  friend,
  complaints,
}) => {
  const viewer = await friend('13800000000')
  await loggedIn(boss, '13600000000')
  let entries = 0
  // The count is read before it is raised, so the first socket sees 0 and is not connected: to the
  // page it looks open, but nothing answers. From the second on, they reach the server.
  await boss.routeWebSocket('**/ws/live-video/*', (socket) => void (entries++ && socket.connectToServer()))
  await openLive(boss, '期')
  await expect(top(boss).getByRole('button', { name: '开启直播并录制' })).toBeVisible()
  await viewer.goto('/#/pages/live/index?product_id=3001') // which has recordings of older rounds
  await expect(viewer).toHaveURL(/live_room\?pageType=0&roomType=1&productId=3001/)
  await top(boss).getByRole('button', { name: '开启直播并录制' }).click()
  // Nobody taps here. The page must give up the silent socket and try again by itself.
  await expect(boss).toHaveURL(/isRetry=1/)
  await expect(top(boss).getByText('录像中')).toBeVisible()
  // Moving the clock ahead brings the question without a real wait.
  await ask(boss, '/control/clock', { ahead: 100 })
  await expect(boss.getByText('直播录制似乎出现问题了')).toBeVisible()
  // The handler does nothing, so this one request stays open without an answer. The second tap is
  // no longer caught and goes through.
  await boss.route('**/createOrJoinRoom', () => {}, { times: 1 }) // no answer, so he taps again
  await boss.getByRole('button', { name: '重连' }).last().click()
  await expect(boss).toHaveURL(/hasBegun=1/)
  await top(boss).getByRole('button', { name: '重连' }).click()
  await boss.getByRole('button', { name: '重连' }).last().click()
  // One to nine minutes: 00:01:40 fits and 00:00:05 doesn't, so the time must have gone on from
  // the first start and not begun again.
  await expect(top(boss).locator('.recording time')).toHaveText(/^00:0[1-9]:/)
  expect(complaints).toEqual([])
})

test('a question that comes beneath another neither ends nor reopens the live that goes on', async ({ page: boss }) => {
  await loggedIn(boss, '13600000000')
  // Opens the question whether to reconnect and leaves it open, so that something else can happen
  // beneath it.
  const think = () => top(boss).getByRole('button', { name: '重连' }).click()
  const reconnect = () => boss.getByRole('alertdialog').getByRole('button', { name: '重连' }).click()
  // Waits for the next answer, which shows that the page still takes itself for live.
  const heartbeat = () => boss.waitForResponse('**/liveHeartbeat')
  await openLive(boss)
  // The request is kept waiting until the test lets it fail, at a moment when another question is
  // already open.
  let fail = () => {}
  await boss.route(
    '**/startLive',
    (route) => {
      fail = () => void route.abort()
    },
    { times: 1 },
  )
  await top(boss).getByRole('button', { name: '开启直播并录制' }).click()
  await expect(top(boss).getByText('录像中')).toBeVisible()
  await think()
  // The wait is set up before the failure, which could otherwise be over before anyone listens.
  const failed = boss.waitForEvent('requestfailed')
  fail()
  await failed
  await reconnect()
  // This belongs to the failed start and is answered last, after the reconnection has been chosen.
  // It is out of date by then and must not end the live.
  await boss.getByRole('button', { name: '退出房间' }).click()
  await heartbeat()
  await expect(top(boss).getByText('录像中')).toBeVisible()

  // One heartbeat is answered with status 0, while the question to reconnect is open; later ones
  // reach the server again.
  await boss.route('**/liveHeartbeat', (route) => route.fulfill({ json: { status: 200, data: { status: 0 } } }), {
    times: 1,
  })
  await think()
  await heartbeat()
  await reconnect()
  await heartbeat()
  // The address after the first reconnection. The second question is then confirmed too, and a
  // heartbeat later the address must be the same, or the room was opened once more.
  const opened = boss.url()
  await reconnect()
  await heartbeat()
  expect(boss.url()).toBe(opened)
})
