// npm run measure: how quick the built app is on a phone whose processor is four times slower. Median of five runs.
import { execFileSync } from 'node:child_process'
import { chromium } from '@playwright/test'
import { preview } from 'vite'

const RUNS = 5
const SLOWDOWN = 4
const median = (values) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]
const executablePath = process.env.CHROMIUM ?? execFileSync('which', ['chromium'], { encoding: 'utf8' }).trim()

execFileSync('npx', ['vite', 'build', '--mode', 'test', '--outDir', 'dist-test'], { stdio: 'ignore' })
const server = await preview({ mode: 'test', build: { outDir: 'dist-test' }, preview: { port: 4999 } })
const base = server.resolvedUrls.local[0]
const browser = await chromium.launch({ executablePath })
const results = {}
const note = (name, value) => {
  results[name] = [...(results[name] ?? []), value]
}

async function phone(path) {
  const context = await browser.newContext({ viewport: { width: 375, height: 750 }, isMobile: true, hasTouch: true })
  const page = await context.newPage()
  const cdp = await context.newCDPSession(page)
  await cdp.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  await page.addInitScript(() => {
    window.longTasks = []
    new PerformanceObserver((list) => window.longTasks.push(...list.getEntries().map((task) => task.duration))).observe(
      {
        type: 'longtask',
        buffered: true,
      },
    )
  })
  await page.goto(base + path)
  return { context, page }
}

/** Milliseconds from a tap until `selector` is in the document and painted. */
const tapUntil = (page, tapped, selector) =>
  page.evaluate(
    ([from, to]) =>
      new Promise((done) => {
        const started = performance.now()
        const look = () =>
          document.querySelector(to)
            ? requestAnimationFrame(() => done(performance.now() - started))
            : requestAnimationFrame(look)
        document.querySelector(from).click()
        look()
      }),
    [tapped, selector],
  )

for (let run = 0; run < RUNS; run++) {
  const { context, page } = await phone('')
  await page.waitForSelector('.product-card')
  note(
    'home: first content',
    await page.evaluate(() => performance.getEntriesByName('first-contentful-paint')[0].startTime),
  )
  note('home: usable with its data', await page.evaluate(() => performance.now()))
  await page.waitForTimeout(1500)
  await page.locator('.home-strip button').nth(1).click()
  await page.waitForSelector('.van-swipe-item:nth-child(2) .product-card')
  await page.waitForTimeout(800)
  note(
    'a tapped break is there',
    await tapUntil(
      page,
      '.van-swipe-item:nth-child(2) .product-card',
      '[data-route*="tear_down_card_details"] .page-scroll > *',
    ),
  )
  await context.close()
}

for (let run = 0; run < RUNS; run++) {
  const { context, page } = await phone('pages/dev/widgets?list=1000')
  await page.waitForFunction(() => window.listTime)
  note('1,000 cards appear', await page.evaluate(() => window.listTime))
  const frames = await page.evaluate(async () => {
    const box = [...document.querySelectorAll('*')].find(
      (element) => element.scrollHeight > 50_000 && /auto|scroll/.test(getComputedStyle(element).overflowY),
    )
    const times = []
    let last = performance.now()
    for (let frame = 0; frame < 180; frame++) {
      box.scrollTop += 120
      await new Promise(requestAnimationFrame)
      times.push(performance.now() - last)
      last = performance.now()
    }
    return times
  })
  note('1,000 cards: frames over 34 ms, of 180', frames.filter((time) => time > 34).length)
  note('1,000 cards: slowest frame', Math.max(...frames))
  await context.close()
}

for (const [name, values] of Object.entries(results))
  console.log(`${name}: ${Math.round(median(values))}${name.includes('frames over') ? '' : ' ms'}`)
await browser.close()
await server.close()
