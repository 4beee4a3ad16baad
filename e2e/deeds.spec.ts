/*
 * Tries purchases with points, pieces and star value while their replies are refused, lost, false
 * or slow. DEEDS tells how to reach and send each one, and the loop makes a test of every row:
 * tryIt sets the fate of the reply and performs the deed, while book lets the server carry it out
 * and counts the successes. The steps of a test share that count, which goes from 0 to 3, so their
 * order matters.
 */
import type { Page, Route } from '@playwright/test'
import { ask, expect, loggedIn, test, top } from './world'

/** What takes something from a person. A row is all that it takes to try it with every kind of reply. */
interface Deed {
  /**
   * Stands in the test's title, and is also the key by which the last test finds its row, so a new
   * wording has to be carried over there.
   */
  of: string
  /** Where its page is opened, and how. */
  from: string
  /**
   * Kept apart from the opening because the slow-reply step repeats reach and act after going
   * back, without loading the page anew.
   */
  reach: (page: Page) => Promise<void>
  /** From the page as it opens to the tap that sends the request. */
  act: (page: Page) => Promise<void>
  /**
   * A glob for what follows /api/ in the request, so a part that varies can be written as a star.
   */
  path: string
}

const tap = (page: Page, name: string | RegExp) => top(page).getByRole('button', { name }).first().click()

const DEEDS: Deed[] = [
  {
    of: 'goods for points',
    from: '/pages/columnGoods/goods_search_con/index?keyword=软卡套',
    reach: (page) => tap(page, /软卡套 100 只装/),
    async act(page) {
      // This tap opens a dialog whose button bears the same words, so the next one is looked up
      // inside the dialog.
      await tap(page, /^990\s*积分兑换/)
      await top(page)
        .getByRole('dialog')
        .getByRole('button', { name: /^990\s*积分兑换/ })
        .click()
    },
    path: 'store/product/buy',
  },
  {
    of: 'goods for pieces',
    from: '/pages/columnGoods/goods_search_con/index?keyword=周年纪念',
    reach: (page) => tap(page, /周年纪念徽章/),
    async act(page) {
      const exchange = { name: /^2\s*个碎片兑换/ }
      await top(page).getByRole('button', exchange).click()
      await top(page).getByRole('dialog').getByRole('button', exchange).click()
    },
    path: 'store/product/exchange',
  },
  {
    of: 'a coupon for star value',
    from: '/pages/collectCards/collect_cards_index',
    reach: (page) => tap(page, '球星值兑换'),
    act: (page) => tap(page, /^60兑换/),
    path: 'coupon/starReceiveCoupon/*',
  },
  {
    of: 'goods for star value',
    from: '/pages/star_club/star_club_home/star_club_home_exchange?index=1',
    reach: (page) => tap(page, '磁吸卡砖 35PT 球星值专享版'),
    act: (page) => tap(page, /球星值兑换$/),
    path: 'store/product/starBuyStoreItem',
  },
]

for (const { of, from, reach, act, path } of DEEDS) {
  test(`${of}: done once and told truly, whatever becomes of the reply`, async ({ page }) => {
    await loggedIn(page)
    let booked = 0
    // Counts what the server has done, whatever the page is told afterwards. The response is
    // returned so that the caller can still deliver it.
    async function book(route: Route) {
      const response = await route.fetch()
      if (Number((await response.json()).status) === 200) booked++
      return response
    }
    const said = page.getByText(/^\s*兑换成功/).last()
    /** Opens the page and acts on it, while the request gets this fate. */
    async function tryIt(fate: (route: Route) => Promise<unknown>) {
      // With times: 1 the fate is used up by one request, so it does not linger into the next
      // step.
      await page.route(`**/api/${path}`, fate, { times: 1 })
      await page.goto(from)
      await reach(page)
      await act(page)
    }

    await test.step('refused', async () => {
      await tryIt((route) => route.fulfill({ json: { status: 400, message: '库存刚刚售罄', data: null } }))
      await expect(page.getByText('库存刚刚售罄')).toBeVisible()
      expect(booked).toBe(0)
    })
    await test.step('booked, and its reply lost', async () => {
      await tryIt((route) => book(route).then(() => route.abort()))
      await expect(said).toBeVisible()
      expect(booked).toBe(1)
    })
    await test.step('booked, and the server says that it has failed', async () => {
      const failure = { status: 500, json: { status: 500, message: '系统繁忙', data: null } }
      await tryIt((route) => book(route).then(() => route.fulfill(failure)))
      await expect(said).toBeVisible()
      await expect(page.getByText('系统繁忙')).toHaveCount(0)
      expect(booked).toBe(2)
    })
    await test.step('a slow reply, back, and the same again', async () => {
      // A Promise runs its executor at once, so answer is already the real release when tryIt
      // starts.
      let answer = () => {}
      const patience = new Promise<void>((end) => {
        answer = end
      })
      await tryIt(async (route) => {
        const response = await book(route)
        await patience
        await route.fulfill({ response })
      })
      await expect.poll(() => booked).toBe(3)
      // Going back may merely close a sheet and leave the same page on top. Comparing routes tells
      // the two cases apart, since reach has to start from the page before.
      const route = await top(page).getAttribute('data-route')
      await page.goBack()
      if ((await top(page).getAttribute('data-route')) === route) await page.goBack() // the first closed its sheet
      await reach(page)
      await act(page)
      await expect(page.getByText('上一次提交正在确认')).toBeVisible()
      answer()
      await expect(said).toBeVisible()
      expect(booked).toBe(3)
    })
  })
}

test('goods are had for pieces that the server does not count', async ({ page }) => {
  const { from, reach, act } = DEEDS.find(({ of }) => of === 'goods for pieces')!
  await loggedIn(page)
  // The exchange request itself is left alone; what fails is the separate request for the user's
  // pieces.
  await ask(page, '/control/force', { path: 'user/userDice/user_dice_info', status: 400, message: '活动已结束' })
  await page.goto(from)
  await reach(page)
  await act(page)
  await expect(page.getByText(/^\s*兑换成功/).last()).toBeVisible()
})
