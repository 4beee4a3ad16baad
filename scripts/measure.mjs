// npm run measure: how quick the built app is on a phone whose processor is four times slower. Median of five runs.
// npm run measure home: one measurement alone (home, longList, reveal).
import { execFileSync } from 'node:child_process'
import { rmSync } from 'node:fs'
import { chromium } from '@playwright/test'
import { preview } from 'vite'

const RUNS = 5
const SLOWDOWN = 4
const OUT = 'dist-measure'
/**
 * The same count goes into the cart and, as `num`, into the address of the reveal page, so the two
 * have to agree.
 */
const SHARES = 12

/** Runs in the page before the app does. */
function watchPage() {
  // The browser reports a task here only from 50 ms on, so an empty list means that nothing took
  // that long. With `buffered`, tasks from before the observer started are handed over as well.
  window.longTasks = []
  const keep = (list) => window.longTasks.push(...list.getEntries().map((task) => task.duration))
  new PerformanceObserver(keep).observe({ type: 'longtask', buffered: true })
  /** When the phone shows the text that the selector finds; the pictures beside it may come later. */
  window.painted = (selector) =>
    new Promise((done) => {
      // The first entry settles the promise, and later calls of `done` change nothing. Its
      // `startTime` counts from the start of the page load, like `performance.now()`.
      new PerformanceObserver((list) => done(list.getEntries()[0].startTime)).observe({ type: 'element' })
      const look = () => {
        const text = document.querySelector(selector)
        // The browser times only elements that carry this attribute. The search runs in an
        // animation frame, ahead of that frame's painting, so a text added since the last frame is
        // marked before it first appears.
        if (text) text.setAttribute('elementtiming', 'wanted')
        else requestAnimationFrame(look)
      }
      look()
    })
  // The search starts with the page itself. `home` may ask for the promise much later and still
  // gets the moment of painting, not the moment of asking.
  window.cards = window.painted('.product-card h3')
}

async function home(page, slowDown) {
  // Slowed before the first load, because here the start itself is measured.
  await slowDown()
  await page.goto(base)
  const usable = await page.evaluate(() => window.cards)
  const first = await page.evaluate(() => performance.getEntriesByName('first-contentful-paint')[0].startTime)
  await page.waitForTimeout(1500)
  await page.locator('.home-strip button').nth(1).click()
  await page.locator('.van-swipe-item:nth-child(2) .product-card').first().waitFor()
  await page.waitForTimeout(800)
  const tapped = await page.evaluate(async () => {
    const started = performance.now()
    // The click comes before `painted` starts looking, which loses nothing: the new text can't be
    // painted until this script gives way. Both times are on the page's own clock, so their
    // difference is the wait after the tap.
    document.querySelector('.van-swipe-item:nth-child(2) .product-card').click()
    return (await window.painted('[data-route*="tear_down_card_details"] h2')) - started
  })
  await page.waitForTimeout(5000) // by then the phone keeps what the next start needs
  await page.goto(base)
  // The load has run `watchPage` again, so this is a new promise with a clock that starts at zero,
  // while the context still has what the first start stored.
  const again = await page.evaluate(() => window.cards)
  return {
    'home: first content (ms)': first,
    'home: usable with its data (ms)': usable,
    'home: the cards of a second start (ms)': again,
    'a tapped break is there (ms)': tapped,
  }
}

async function longList(page, slowDown) {
  await slowDown()
  await page.goto(`${base}pages/dev/widgets?list=1000`)
  // The page sets `listTime` itself, and asking earlier would give undefined.
  await page.waitForFunction(() => window.listTime)
  const appeared = await page.evaluate(() => window.listTime)
  const frames = await page.evaluate(async () => {
    const isLongList = (element) =>
      element.scrollHeight > 50_000 && /auto|scroll/.test(getComputedStyle(element).overflowY)
    const box = [...document.querySelectorAll('*')].find(isLongList)
    const times = []
    let last = performance.now()
    for (let frame = 0; frame < 180; frame++) {
      // 180 frames of 120 px make 21,600 px, well within a box of more than 50,000 px, so the list
      // is still moving in the last frame.
      box.scrollTop += 120
      await new Promise(requestAnimationFrame)
      times.push(performance.now() - last)
      last = performance.now()
    }
    return times
  })
  return {
    '1,000 cards appear (ms)': appeared,
    '1,000 cards: slowest frame of 180 (ms)': Math.max(...frames),
  }
}

/** Buys shares as a person who has logged in, and turns the keys over. */
async function reveal(page, slowDown) {
  // A refusal may arrive with HTTP 200 and its real status in the JSON, so the body decides
  // whether the call worked.
  const call = async (path, data, token) => {
    const reply = await page.request.post(base + path, { data, headers: { 'X-Token': `Bearer ${token}` } })
    const { status, message, data: answer } = await reply.json()
    if (status !== 200) throw new Error(`${path}: ${message}`)
    return answer
  }
  const { token, user } = await call('control/login', { phone: '13800000000' })
  const product_id = 1015
  const { cart_id } = await call('api/user/cart/create', { product_id, product_type: 9, cart_num: SHARES }, token)
  const addresses = await page.request.get(`${base}api/user/address/lst`, { headers: { 'X-Token': `Bearer ${token}` } })
  const [{ address_id }] = (await addresses.json()).data.list
  const order = await call(
    'api/order/create',
    { cart_id: [cart_id], address_id, coupon: {}, pay_type: 'balance' },
    token,
  )
  // Runs ahead of the app's scripts at the next load, so the app finds the token and user id in
  // its storage and starts logged in.
  await page.addInitScript(
    ([token, uid]) => {
      localStorage.setItem('cache:LOGIN_STATUS_TOKEN', JSON.stringify({ value: token }))
      localStorage.setItem('cache:UID', JSON.stringify({ value: uid }))
    },
    [token, user.uid],
  )
  const query = new URLSearchParams({ num: SHARES, product_id, order_id: order.result.order_id, pay_type: 1, form: 1 })
  await page.goto(`${base}pages/tear_down_card/my_open_card/box_new_open_card?${query}`)
  await page.locator('.peek').waitFor()
  await page.waitForTimeout(1500)
  // Slowed only now, so that buying and loading run at full speed and just the turning of cards is
  // measured.
  await slowDown()
  // Empties the list, acts, waits until late tasks are in, and gives the longest in ms. Tasks of
  // 62 and 140 give 140, and none at all gives 0.
  const longest = async (act) => {
    await page.evaluate(() => window.longTasks.splice(0))
    await act()
    await page.waitForTimeout(1500)
    return page.evaluate(() => Math.max(0, ...window.longTasks))
  }
  const { x, y, width } = await page.locator('.peek').boundingBox()
  const tap = () => page.touchscreen.tap(x + width / 2, y + 200)
  const first = await longest(tap) // wakes the phone's loudspeaker
  const swipe = async () => {
    // A drag of 220 px to the left in 12 steps, inside the 375 px wide screen.
    await page.mouse.move(300, y + 200)
    await page.mouse.down()
    await page.mouse.move(80, y + 200, { steps: 12 })
    await page.mouse.up()
  }
  const swiped = await longest(swipe)
  const turned = await longest(tap)
  const all = await longest(() => page.getByRole('button', { name: '全部开启' }).click())
  return {
    'reveal: longest task of the first flip (ms, 0: under 50)': first,
    'reveal: … of a swipe': swiped,
    'reveal: … of a flip': turned,
    'reveal: … of all at once': all,
  }
}

execFileSync('npx', ['vite', 'build', '--mode', 'test', '--outDir', OUT], { stdio: 'ignore' })
const server = await preview({ mode: 'test', build: { outDir: OUT }, preview: { port: 4999 } })
/**
 * Assigned before the loop below runs the measurements, which read it when called. Paths are
 * appended without a leading slash.
 */
const base = server.resolvedUrls.local[0]
const executablePath = process.env.CHROMIUM ?? execFileSync('which', ['chromium'], { encoding: 'utf8' }).trim()
const browser = await chromium.launch({ executablePath })
/**
 * Sorts a copy as numbers and takes the middle: of 40, 900, 55, 60 and 52 that is 55, so one slow
 * run doesn't count. With an even number of runs it would take the upper of the two middle values.
 */
const median = (values) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]

const wanted = process.argv[2]
for (const measure of [home, longList, reveal]) {
  if (wanted && wanted !== measure.name) continue
  const runs = []
  for (let run = 0; run < RUNS; run++) {
    // A new context for each run starts with empty storage and cache, so no run profits from the
    // one before.
    const context = await browser.newContext({ viewport: { width: 375, height: 750 }, isMobile: true, hasTouch: true })
    await context.addCookies([{ name: 'world', value: `${measure.name}-${run}`, url: base }])
    const page = await context.newPage()
    const session = await context.newCDPSession(page)
    await page.addInitScript(watchPage)
    // The brake is handed over as a function, since each measurement has its own moment for it.
    runs.push(await measure(page, () => session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })))
    await context.close()
  }
  // The names come from the first run, so a measurement has to return the same keys every time.
  for (const name of Object.keys(runs[0])) console.log(`${name}: ${Math.round(median(runs.map((run) => run[name])))}`)
}
await browser.close()
await server.close()
rmSync(OUT, { recursive: true })
