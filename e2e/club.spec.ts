/*
 * Plays the star club through a browser against a server whose clock the test moves, and checks
 * that star value and players are credited once. The first test is one story: its steps share the
 * page, the clock and the star balance, so they depend on the order in which they stand. Two
 * handlers let the server do its work and then give the page a false failure, after which the page
 * must still show the true state.
 */
import { expect, loggedIn, test, top } from './world'

const DAY = 86_400 // seconds
const BEIJING = 8 * 3600

test('a person joins the star club, trains a player, and hides from the evil coach', async ({ page }) => {
  await loggedIn(page, '13900000001')
  const club = top(page)
  const dialog = page.getByRole('dialog')
  // Waits for a digit before reading, because textContent takes whatever is there and Number('')
  // would turn an unloaded figure into 0.
  const stars = async () => {
    const figure = club.locator('.stars b')
    await expect(figure).toHaveText(/\d/)
    return Number(await figure.textContent())
  }
  // Seconds until the next midnight in Beijing: at 15:00 there, 54,000 s of the day are gone,
  // which leaves 32,400. It is worked out once, so the later calls with 60, 120 and 180 all build
  // on the same figure.
  const tomorrow = DAY - ((Date.now() / 1000 + BEIJING) % DAY) // so that no midnight falls between his trainings
  const forward = (seconds: number) => page.request.post('/control/clock', { data: { ahead: tomorrow + seconds } })
  await forward(0)
  await page.goto('/pages/collectCards/collect_cards_index')

  await club.getByRole('button', { name: '立即开启' }).click()
  await expect(dialog.getByText('x1.00')).toBeVisible()
  await dialog.getByRole('button', { name: '收下' }).click()
  await expect(dialog).toHaveCount(0)
  const before = await stars()

  await test.step('train and collect', async () => {
    await club.getByRole('button', { name: '开始训练' }).click()
    await expect(page.frameLocator('.game-frame').getByText('橘子汽水的球队')).toBeVisible()
    await expect(page.frameLocator('.game-frame').locator('.moving .player')).toHaveCount(1)
    await forward(60)
    await club.locator('.tab-bar').getByRole('button', { name: '我的' }).click()
    await expect(page.locator('iframe')).toHaveCount(0) // no game runs unseen
    await top(page).locator('.tab-bar').getByRole('button', { name: '集卡' }).click()
    await club.getByRole('button', { name: '领取球星值' }).click()
    await expect(dialog.getByRole('heading', { name: '获得球星值' })).toBeVisible()
    await page.goBack() // not to train again
    await expect(dialog).toHaveCount(0)
    // The new balance may be drawn after the dialog has closed, so the figure is read again until
    // it passes the one taken before the training.
    await expect.poll(stars).toBeGreaterThan(before)
  })

  await test.step('a training whose reply is lost is not offered again', async () => {
    await club.getByRole('button', { name: '开始训练' }).click()
    await expect(club.getByText('训练中')).toBeVisible()
    await forward(120)
    const earlier = await stars()
    await page.reload()
    await page.route('**/starClub/stopTrain', async (route) => {
      // The server really ends the training here, which is why the balance has grown below
      // although the page is told 400.
      await route.fetch()
      await route.fulfill({ json: { status: 400, message: '请求超时' } })
    })
    await club.getByRole('button', { name: '领取球星值' }).click()
    await expect(club.getByText('明日再训练')).toBeVisible()
    expect(await stars()).toBeGreaterThan(earlier)
  })

  await test.step('play a round, and find it in the records', async () => {
    await club.getByRole('button', { name: '篮球经理' }).click()
    const game = top(page).frameLocator('.game-frame')
    await game.getByRole('button', { name: '茶水间' }).click()
    await expect(game.getByText('已躲进茶水间')).toBeVisible()
    await forward(180)
    await game.getByRole('button', { name: '我的记录' }).click()
    await expect(top(page).getByRole('heading', { name: '我的参与记录' })).toBeVisible()
    // The outcome of the round is left open, so either text will do. A single pattern also demands
    // a single li, thus one record.
    await expect(top(page).locator('li')).toHaveText(/成功躲避\s*\+0\.2球员|被开除\s*1球员/)
    await page.goBack()
    await game.getByRole('button', { name: '恶教练记录' }).click()
    const rooms = top(page).locator('section', { hasText: '近10期恶教练房间记录' }).locator('ul')
    const ofPlayers = await rooms.innerText()
    await top(page).getByRole('tab', { name: '球星值场' }).click()
    await expect.poll(() => rooms.innerText()).not.toBe(ofPlayers)
    await page.goBack()
    await game.getByRole('button', { name: '返回' }).click()
    await expect(club.getByRole('heading', { name: '球星俱乐部玩法' })).toBeVisible()
  })
})

test('players for what was spent are claimed once, also when the server says that it has failed', async ({ page }) => {
  await loggedIn(page)
  await page.goto('/pages/star_club/reward/index')
  const claims = top(page).getByRole('button', { name: '领取', exact: true })
  await expect(claims.first()).toBeVisible()
  // count() does not wait, hence the wait for the first button above. With 3 claims open, 2 must
  // be left; exact keeps names such as 领取全部 out of the count.
  const left = (await claims.count()) - 1
  await page.route('**/darwConsumePlayerTask/*', async (route) => {
    await route.fetch()
    await route.fulfill({ status: 500, json: { status: 500, message: '系统繁忙', data: null } })
  })
  await claims.first().click()
  await expect(page.getByText('领取成功')).toBeVisible()
  await expect(claims).toHaveCount(left)
})
