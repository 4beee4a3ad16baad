/*
 * Opens each listed route and checks that it renders, shows a title where one is due, has no small
 * input fields and raises no complaints. The routes are dealt over several tests.
 */
import { routes } from './routes'
import { expect, test, top } from './world'

const GROUPS = 6

/** Every screen opens with its window and without a complaint of the browser. */
for (let group = 0; group < GROUPS; group++) {
  test(`routes open ${group + 1}/${GROUPS}`, async ({ page, complaints }) => {
    test.setTimeout(180_000)
    // Deals routes out by remainder: group 0 gets indexes 0, 6, 12 and so on.
    for (const [route, { title, bar }] of routes.filter((_, index) => index % GROUPS === group)) {
      await page.goto(`/${route}`)
      const layer = page.locator('.page').first()
      await expect(layer, route).toBeVisible()
      await expect(page.locator('.page-failed'), route).toHaveCount(0)
      await page.waitForLoadState('networkidle')
      if (bar !== false && title) {
        const next = top(page).and(page.locator(`:not([data-route="${route}"])`)) // some lead on
        await expect(top(page).locator('.title-bar h1').or(next).first(), route).toBeVisible()
      }
      const sizes = await page
        .locator('input, textarea')
        .evaluateAll((fields) => fields.map((field) => Number.parseFloat(getComputedStyle(field).fontSize)))
      // The 16 in the minimum covers screens without fields and ignores larger ones: 18 gives 16
      // and passes, 14 gives 14 and fails.
      expect(Math.min(16, ...sizes), `${route}: an iPhone zooms in at smaller fields`).toBe(16)
      expect(complaints, route).toEqual([])
    }
  })
}
