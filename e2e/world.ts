import { test as base, expect, type Page } from '@playwright/test'

export { expect }

/** Every test has a world of its own on the local server, and fails on whatever the page complains of. */
export const test = base.extend<{ complaints: string[]; world: string }>({
  complaints: async ({ page }, use) => {
    const complaints: string[] = []
    page.on('pageerror', (error) => complaints.push(error.message))
    page.on('console', (message) => message.type() === 'error' && complaints.push(message.text()))
    await use(complaints)
    expect(complaints).toEqual([])
  },
  world: [
    async ({ context, baseURL }, use, info) => {
      const name = `${info.title.replace(/\W+/g, '-')}-${info.workerIndex}-${Date.now()}`
      await context.addCookies([{ name: 'world', value: name, url: baseURL! }])
      await context.request.post('/control/reset', { data: { scenario: 'standard' } })
      await use(name)
    },
    { auto: true },
  ],
})

/** The page on top; those beneath are still in the document. */
export const top = (page: Page) => page.locator('.page:not(.covered)')
