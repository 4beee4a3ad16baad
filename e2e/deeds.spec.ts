import type { Page, Route } from '@playwright/test'
import { expect, loggedIn, test, top } from './world'

/** What takes something from a person, and can be done several times. */
interface Deed {
  of: string
  /** Its page, and the request that takes something. */
  at: string
  path: string
  /** From the page as it opens to the tap that sends it. */
  act: (page: Page) => Promise<void>
  /** What the page says of the success. */
  done: string | RegExp
  /** Closes what says so. */
  close?: (page: Page) => Promise<unknown>
}

const tap = (page: Page, name: string | RegExp) => top(page).getByRole('button', { name }).first().click()

const DEEDS: Deed[] = [
  {
    of: 'goods for points',
    at: '/pages/goods_details/index?id=8004',
    path: 'store/product/buy',
    async act(page) {
      const exchange = { name: /^990\s*积分兑换/ }
      await top(page).getByRole('button', exchange).click()
      await top(page).getByRole('dialog').getByRole('button', exchange).click()
    },
    done: '兑换成功,请前往仓库提取或使用！',
    close: (page) => page.goBack(),
  },
  {
    of: 'a coupon for star value',
    at: '/pages/star_club/star_club_home/star_club_home_exchange',
    path: 'coupon/starReceiveCoupon/*',
    act: (page) => tap(page, '120兑换'),
    done: '兑换成功',
    close: (page) => page.reload(),
  },
  {
    of: 'goods for star value',
    at: '/pages/star_club/star_club_home/star_club_home_exchange?index=1',
    path: 'store/product/starBuyStoreItem',
    async act(page) {
      if (!(await top(page).getByRole('button', { name: '球星值兑换' }).count()))
        await tap(page, '磁吸卡砖 35PT 球星值专享版')
      await tap(page, '球星值兑换')
    },
    done: '兑换成功',
    close: (page) => page.reload(),
  },
]

for (const { of, at, path, act, done, close } of DEEDS) {
  test(`${of}: done once, told truly, whatever becomes of the reply`, async ({ page }) => {
    test.setTimeout(90_000)
    await loggedIn(page)
    let booked = 0
    /** The next request gets this fate; others are only counted. */
    let fate: (route: Route) => Promise<unknown> = (route) => book(route)
    async function book(route: Route) {
      const response = await route.fetch()
      if (Number((await response.json()).status) === 200) booked++
      return response
    }
    await page.route(`**/api/${path}`, (route) => fate(route))
    const said = page.getByText(done).last()
    const failure = page.getByText(/请求失败|系统繁忙/)
    await page.goto('/pages/user/index')
    await page.goto(at)

    await test.step('refused', async () => {
      fate = (route) => route.fulfill({ json: { status: 400, message: '库存不足', data: null } })
      await act(page)
      await expect(page.getByText('库存不足').last()).toBeVisible()
      expect(booked).toBe(0)
      await page.reload()
    })
    await test.step('booked, and its reply lost', async () => {
      fate = (route) => book(route).then(() => route.abort())
      await act(page)
      await expect(said).toBeVisible()
      expect(booked).toBe(1)
      await close?.(page)
    })
    await test.step('booked, and the server says that it has failed', async () => {
      await page.goto(at)
      fate = (route) =>
        book(route).then(() => route.fulfill({ status: 500, json: { status: 500, message: '系统繁忙', data: null } }))
      await act(page)
      await expect(said).toBeVisible()
      await expect(failure).toHaveCount(0)
      expect(booked).toBe(2)
      await close?.(page)
    })
    await test.step('a slow reply, back, and the same again', async () => {
      await page.goto('/pages/user/index')
      await page.evaluate((url) => history.pushState(null, '', url), at)
      await page.goto(at)
      let answer = () => {}
      const isWaiting = new Promise<void>((done) => {
        answer = done
      })
      fate = async (route) => {
        const response = await book(route)
        await isWaiting
        await route.fulfill({ response })
      }
      await act(page)
      await expect.poll(() => booked).toBe(3)
      await page.goBack()
      await act(page)
      await expect(page.getByText('上一次提交正在确认')).toBeVisible()
      answer()
      await expect(said).toBeVisible()
      expect(booked).toBe(3)
    })
  })
}
