/*
 * Walks through the ways to find things: shops, search and videos, with a stress on what the user
 * sees after going back. Locators are kept in variables and looked up anew at each use, so the
 * same one serves before and after a change of page. Several tests hold back or fail a reply, to
 * show that old news does not overwrite a newer choice. Fixed waits stand where a check would
 * otherwise pass before the late reply had its chance to do damage.
 */
import { ask, expect, loggedIn, test, top } from './world'

test('a shop is found, followed, and hands the chosen break back to the page that opened it', async ({ page }) => {
  await loggedIn(page)
  await page.goto('/pages/card/index')
  const shop = top(page).getByRole('button', { name: /极昼卡社/ })
  await shop.click()
  await expect(top(page).getByRole('heading', { name: '极昼卡社' })).toBeVisible()
  await top(page).getByRole('button', { name: '+关注' }).click()
  await expect(top(page).getByRole('button', { name: '已关注' })).toBeVisible()
  await page.goBack()
  await expect(shop.getByText('已关注')).toBeVisible()

  // Asks the server for the shop's goods directly, so that the test can pick two breaks by id and
  // name without relying on fixed ones.
  const products = (shop: number) =>
    ask<{ list: { product_id: number; product_type: number; name: string }[] }>(
      page,
      `/api/store/product/openCardShopProduct?mer_id=${shop}&sell_type=1&keyword=&page=1&limit=20`,
    )
  // Number() lets the type arrive as a string or a number. The shop needs at least two goods of
  // this type, or second is undefined and the test stops.
  const [first, second] = (await products(103)).list.filter(({ product_type }) => Number(product_type) === 9)
  await page.goto(`/pages/tear_down_card/tear_down_card_details?product_id=${first!.product_id}`)
  await top(page).getByRole('button', { name: '拾光卡铺' }).click()
  await top(page).getByRole('link').filter({ hasText: second!.name }).click()
  // The question mark is escaped to be taken literally, and $ keeps an id such as 35 from matching
  // 350.
  await expect(page).toHaveURL(new RegExp(`details\\?product_id=${second!.product_id}$`))
  await expect(top(page).getByText(second!.name).first()).toBeVisible()
  await page.goBack()
  // A single step back must not land on the shop: it was a place to choose from, and should be
  // gone from the history once the choice is made.
  await expect(page.locator('.page:not(.covered)')).not.toHaveAttribute('data-route', /tear_down_card_shop/)
})

test('a shop that was just followed shows on the home tab, and one that is gone says so', async ({ page }) => {
  await loggedIn(page)
  await page.goto('/')
  // Without exact, 关注 would also match +关注 and 已关注.
  await top(page).getByRole('button', { name: '关注', exact: true }).click()
  await top(page).getByRole('button', { name: '查看更多' }).click()
  await top(page)
    .getByRole('button', { name: /极昼卡社/ })
    .click()
  await top(page).getByRole('button', { name: '+关注' }).click()
  await expect(top(page).getByRole('button', { name: '已关注' })).toBeVisible()
  await page.goBack()
  await top(page).getByRole('button', { name: '球星卡', exact: true }).click()
  await expect(top(page).locator('.followed').getByText('极昼卡社')).toBeVisible()
  await expect(top(page).locator('.product-card:visible').first()).toBeVisible()

  await page.goto('/pages/tear_down_card/tear_down_card_shop?mer_id=9999')
  await expect(top(page).locator('.empty-page')).toContainText('店铺不存在或已关闭')
  // toBeHidden also holds when there is no such button at all.
  await expect(top(page).getByRole('button', { name: '+关注' })).toBeHidden()
})

test('a follow stays as the user has left it: after quick taps, slow replies and on other pages', async ({ page }) => {
  await loggedIn(page)
  await page.goto('/pages/tear_down_card/tear_down_card_shop?mer_id=101')
  const follow = top(page).locator('.follow-button')
  await expect(follow).toHaveText('+关注')
  let arrive = () => {}
  const late = new Promise<void>((done) => {
    arrive = done
  })
  // The escaped question mark leaves longer names such as openCardShopProduct alone. The reply is
  // fetched as soon as it is asked for, before the follow, and held until arrive() is called, so
  // it brings an outdated state.
  await page.route(/openCardShop\?/, async (route) => {
    const response = await route.fetch()
    await late
    await route.fulfill({ response })
  })
  await top(page).getByRole('button', { name: '极昼卡社' }).click()
  await expect(top(page).getByText('店铺简介')).toBeVisible()
  await page.goBack()
  // Both clicks are made inside the page, so that the second comes 200 ms after the first whatever
  // the test runner does. It must not undo the follow.
  await follow.evaluate((button: HTMLElement) => {
    button.click()
    setTimeout(() => button.click(), 200)
  })
  await expect(follow).toHaveText('已关注')
  await page.waitForTimeout(300)
  arrive()
  // The button already reads 已关注, so a check right away would prove nothing; the pause lets the
  // late reply take effect first.
  await page.waitForTimeout(500)
  await expect(follow).toHaveText('已关注')

  await page.goto('/pages/merchant_center/merchant_center')
  const shop = top(page).locator('article').filter({ hasText: '极昼卡社' })
  await shop.getByRole('button', { name: '已关注' }).click()
  await shop.locator('.offers button').first().click()
  await expect(shop).toBeHidden()
  await page.goBack()
  // The shop is still listed after it was unfollowed, and the page has not fallen back to its
  // earlier state.
  await expect(shop.getByRole('button', { name: '+关注' })).toBeVisible()
})

test('search never shows what an older word has found', async ({ page }) => {
  await page.route(/home_search\?.*keyword=%E7%AD%BE%E5%AD%97/, async (route) => {
    // A request caught here goes out 1500 ms late, behind the one for the second word. The wait of
    // 1700 ms below outlasts it, so its answer has had time to arrive before the rows are read.
    await new Promise((done) => setTimeout(done, 1500))
    await route.continue()
  })
  await page.goto('/pages/home_module/home_search?keyword=')
  const field = top(page).getByRole('searchbox')
  await field.fill('签字')
  await field.press('Enter')
  await field.fill('福盒')
  await field.press('Enter')
  const rows = top(page).locator('.product-row')
  await expect(rows.first()).toContainText('福盒')
  await page.waitForTimeout(1700)
  for (const text of await rows.allInnerTexts()) expect(text).toContain('福盒')
  await field.fill('签字')
  await expect(rows.first(), 'rows stay while the next word is typed').toBeVisible()
  await top(page).getByRole('tab', { name: '机台' }).click()
  // The new word was typed but not sent with Enter, so a row without the old word can come only
  // from the search that the tap started.
  await expect(rows.filter({ hasNotText: '福盒' }).first(), 'a tap on the open tab searches anew').toBeVisible()
})

test('the next video is there at once, one plays at a time, and a like shows in the list', async ({ page }) => {
  await loggedIn(page)
  await page.goto('/pages/home_module/information?pageType=1')
  const fifth = top(page).locator('article').nth(4)
  await fifth.scrollIntoViewIfNeeded()
  // Set after the scrolling and just before the tap, so that the one failure is there for the feed
  // to meet and not spent on the list's first load.
  await ask(page, '/control/force', { path: 'content/video/lst', status: 400, message: '请稍后', times: 1 })
  await fifth.getByRole('button').first().click()
  // Gives the number of video elements and the file names of those not paused: a src ending in
  // /5.mp4 is told as '5.mp4'. One name in the list means that one film plays.
  const playing = () =>
    page.evaluate(() => {
      const films = [...document.querySelectorAll<HTMLVideoElement>('.feed video')]
      return { films: films.length, on: films.filter((film) => !film.paused).map((film) => film.src.split('/').at(-1)) }
    })
  await expect.poll(playing).toEqual({ films: 2, on: ['5.mp4'] })
  await expect(page.getByText('请稍后')).toBeVisible()

  // Swipes need raw touch points, which are sent through the DevTools protocol; that ties this
  // test to Chromium.
  const finger = await page.context().newCDPSession(page)
  const swipeUp = async () => {
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
      finger.send('Input.dispatchTouchEvent', { type, touchPoints })
    await touch('touchStart', { x: 180, y: 500 })
    // Twelve moves of 30 px, from 470 down to 140, so that with the start at 500 the finger
    // travels 360 px as a drag and not as one jump.
    for (let y = 470; y >= 140; y -= 30) await touch('touchMove', { x: 180, y })
    await touch('touchEnd')
  }
  await swipeUp()
  await expect.poll(playing).toEqual({ films: 3, on: ['6.mp4'] })
  await swipeUp()
  await swipeUp()
  await expect.poll(playing, 'swipes have asked again for what had failed').toEqual({ films: 3, on: ['8.mp4'] })
  await page.locator('.feed section').nth(1).getByRole('button', { name: '喜欢' }).click()
  await expect(page.locator('.feed [aria-pressed="true"]')).toHaveCount(1)
  await page.goBack()
  // Index 7 is the eighth entry, the same video as 8.mp4 that was liked in the feed.
  await expect(top(page).locator('article').nth(7).getByRole('button', { name: '喜欢' })).toHaveAttribute(
    'aria-pressed',
    'true',
  )
  await expect(fifth).toBeInViewport()
  await fifth.getByRole('button').first().tap()
  await expect(page.locator('.feed'), 'the first tap after quick swipes counts').toBeVisible()
})
