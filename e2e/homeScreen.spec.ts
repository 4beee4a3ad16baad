/*
 * Runs the built app from a folder of its own for each test, and checks that its service worker
 * starts it offline, brings new builds and survives a bad network, a full phone and forbidden
 * storage. The fixtures build on each other: the folder is copied, a preview server serves it, and
 * the server looks at a shared trouble object before it answers. A test changes that object or
 * puts a new build into the folder while the page is open. The build in use is read from a mark on
 * the html element, which the first build lacks.
 */
import { cpSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { preview } from 'vite'
import { ask, test as base, comeBack, expect, loggedIn, top } from './world'

/** Addresses that a firewall redirects, that are missing, and that a busy server answers with some words of that type. */
interface Trouble {
  missing?: RegExp
  redirected?: RegExp
  wrong?: RegExp
  /**
   * Goes with the wrong addresses: it is sent as their content type, so it must be set whenever
   * they are.
   */
  type?: string
}

/** The built app on a server of its own, where new builds can arrive; all else is answered by the one that all tests share. */
const test = base.extend<{ folder: string; trouble: Trouble }>({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright wants one
  folder: async ({}, use) => {
    // A release rewrites the files in place, so tests that shared a folder would spoil each
    // other's build.
    const folder = mkdtempSync(join(tmpdir(), 'lumivex-'))
    cpSync(process.env.DIST ?? 'dist-test', folder, { recursive: true })
    await use(folder)
    rmSync(folder, { recursive: true })
  },
  // biome-ignore lint/correctness/noEmptyPattern: Playwright wants one
  trouble: async ({}, use) => use({}),
  // Requests for the app's own files, such as / or /assets/, are served from the folder; others,
  // such as /api/, go on to the address that this fixture had before. The folder is a dependency,
  // so it is removed after the server has closed.
  baseURL: async ({ folder, trouble, baseURL }, use) => {
    const site = await preview({
      configFile: false,
      build: { outDir: folder },
      plugins: [
        {
          name: 'trouble',
          // Added directly in this hook, the handler stands before Vite's own, so trouble comes
          // before both files and proxy.
          configurePreviewServer: ({ middlewares }) => {
            // The object is read anew at each request, so a test can cause or end trouble while
            // the server runs.
            middlewares.use(({ url = '' }, response, next) => {
              // The new address has a query, so a pattern for exactly / doesn't match it again and
              // the redirect ends after one step. The wrong answer further down keeps status 200,
              // so its type and content alone give it away.
              if (trouble.redirected?.test(url)) response.writeHead(302, { location: `${url}?checked` }).end()
              else if (trouble.missing?.test(url)) response.writeHead(404).end()
              else if (trouble.wrong?.test(url)) response.setHeader('content-type', trouble.type!).end('busy now')
              else next()
            })
          },
        },
      ],
      preview: {
        port: 0,
        host: '127.0.0.1',
        proxy: { '^/(?!pages/|assets/|static/|icons/|worker|manifest|[?]|$)': baseURL! },
      },
    })
    // Port 0 lets the system choose a free port, so the address is known only once the server
    // listens.
    await use(site.resolvedUrls!.local[0])
    await site.close()
  },
  serviceWorkers: 'allow',
  page: async ({ page }, use) => {
    await page.addInitScript(() => {
      // The listener is there before the page's scripts run, so an early change isn't missed. Each
      // new document starts without the mark.
      navigator.serviceWorker?.addEventListener('controllerchange', () => Object.assign(window, { workerCame: true }))
    })
    await use(page)
  },
})

const SLOW = { timeout: 30_000 } // a busy machine takes its time to fetch a whole build

/** Puts another build on the server: its files have other names, and those of the former one are gone. */
function release(folder: string, build: string) {
  // Everything here is synchronous, and the server runs in the same process, so it handles no
  // request while the build is half replaced.
  const assets = join(folder, 'assets')
  // The last two characters of the hash make way: index-AbCd1234.js becomes index-AbCd12~1.js. The
  // length stays eight and the pattern allows the tilde, so the next release finds the name again
  // and makes it index-AbCd12~2.js.
  const rename = (text: string) =>
    text.replace(/-[\w~-]{8}(?=\.(?:js|css)\b)/g, (hash) => `${hash.slice(0, -2)}~${build}`) // a name that no build gives
  for (const name of readdirSync(assets)) {
    // Contents and names are changed by the same rule, so the files still find each other.
    const text = rename(readFileSync(join(assets, name), 'utf8'))
    rmSync(join(assets, name))
    writeFileSync(join(assets, rename(name)), text)
  }
  // The optional group swallows the mark of an earlier release, so there is one mark however many
  // builds came before.
  const page = readFileSync(join(folder, 'index.html'), 'utf8')
  writeFileSync(
    join(folder, 'index.html'),
    rename(page).replace(/<html( data-build="\w")?/, `<html data-build="${build}"`),
  )
  // A browser takes a worker for new when its script differs. Build 1 puts sixteen ones where a
  // quoted word of sixteen characters stood, which the next release can replace in turn.
  const worker = readFileSync(join(folder, 'worker.js'), 'utf8')
  writeFileSync(join(folder, 'worker.js'), rename(worker).replace(/"\w{16}"/g, `"${build.repeat(16)}"`))
}

/** Since the page has begun: it may be quicker than the test. */
const workerCame = (page: Page) => page.waitForFunction(() => 'workerCame' in window)
const buildOf = (page: Page) => page.locator('html').getAttribute('data-build')

test('the app starts from the phone without a network, and takes each new build', async ({
  page,
  context,
  folder,
  trouble,
}) => {
  test.setTimeout(180_000)
  await loggedIn(page)
  await page.goto('/')
  // Until a worker controls the page, a start without a network would have nothing to answer it.
  await workerCame(page)

  await test.step('it can be installed', async () => {
    const devtools = await context.newCDPSession(page)
    const { installabilityErrors } = await devtools.send('Page.getInstallabilityErrors')
    await devtools.detach() // or the page would never hear that it is offline
    expect(installabilityErrors.map(({ errorId }) => errorId)).toEqual(['in-incognito']) // as each test is
  })

  await test.step('without a network it starts, and goes on by itself', async () => {
    await context.setOffline(true)
    await page.goto('/')
    await expect(page.getByText('当前无网络,请检查网络设置')).toBeVisible()
    await page.getByRole('button', { name: '确定' }).click()
    await top(page).getByRole('button', { name: '我的' }).click()
    await expect(top(page).getByText('我的订单')).toBeVisible()
    await top(page).getByRole('button', { name: '球星卡' }).click()
    // The page isn't loaded again here, so the cards must come because the app notices the
    // network.
    await context.setOffline(false)
    await expect(top(page).locator('.product-card').first()).toBeVisible()
  })

  await test.step('a page that was open meanwhile keeps what was typed', async () => {
    await page.goto('/pages/users/user_address/index')
    await top(page).getByPlaceholder('请输入姓名').fill('李雷')
    // The open page still belongs to the former build, whose files are now gone from the server.
    // The next tap runs into that and brings the question whether to reload.
    release(folder, '1')
    await top(page).getByText('所在地区').click()
    await page.getByRole('button', { name: '重新加载' }).click()
    await expect(page.locator('html')).toHaveAttribute('data-build', '1', SLOW)
    await expect(top(page).getByPlaceholder('请输入姓名')).toHaveValue('李雷')
    // The same tap as before, which now has to work with the files of the new build.
    await top(page).getByText('所在地区').click()
    await expect(page.locator('.van-picker__confirm')).toBeVisible()
  })

  await test.step('the next start has a new build', async () => {
    await page.waitForFunction(() => navigator.serviceWorker.controller) // it has the former one
    await page.goto('/pages/users/user_address/index') // while a page asks for something, as home does, the next one waits
    await page.waitForLoadState('networkidle')
    release(folder, '2')
    await comeBack(page)
    // A new build must not replace a page that is in use; it waits for the next start.
    expect(await buildOf(page)).toBe('1')
    // This document had a worker from its beginning, so the mark can only mean that another one
    // took over.
    await workerCame(page)
    // The check that follows doesn't retry, so this very start must already have the new build.
    await page.goto('/')
    expect(await buildOf(page)).toBe('2')
  })

  await test.step('and so has who wants it at once', async () => {
    const value = { version_app_code: '9999', is_show_ver: 1, version_android_down_url: '/' }
    await ask(page, '/control/set', { place: 'update', value })
    await page.reload()
    release(folder, '3')
    const assets = /^\/assets\//
    // First the files are missing, then they come with status 200 but as a web page. The explicit
    // undefined is needed, as assigning would otherwise leave the first trouble in place.
    for (const now of [{ missing: assets }, { missing: undefined, wrong: assets, type: 'text/html' }]) {
      Object.assign(trouble, now)
      await page.getByRole('button', { name: '立即更新' }).click()
      const problem = page.getByText('网络异常，请检查网络后重试')
      await expect(problem).toBeVisible(SLOW) // and what the phone has stays
      await expect(problem).toBeHidden()
      expect(await buildOf(page)).toBe('2')
    }
    // The third try has a clean network and must succeed, though two attempts were broken off
    // before it.
    trouble.wrong = undefined
    await page.getByRole('button', { name: '立即更新' }).click()
    await expect(page.locator('html')).toHaveAttribute('data-build', '3', SLOW)
    await expect(top(page).locator('.product-card').first()).toBeVisible()
  })
})

test('what the network spoils while it installs or opens a page is loaded anew', async ({
  page,
  trouble,
  complaints,
}) => {
  test.setTimeout(120_000)
  await loggedIn(page)
  // The worker installs while the start page is redirected. Browsers refuse a redirected response
  // that a worker gives for a navigation, so the second visit would fail if it were kept as it
  // came.
  trouble.redirected = /^\/$/
  await page.goto('/')
  await workerCame(page)
  await page.goto('/')
  await top(page).getByRole('button', { name: '我的', exact: true }).click()

  // The browser refuses a script of this type, so the file fails before it runs, and a retry
  // within the page is enough.
  Object.assign(trouble, { wrong: /Warehouse/, type: 'application/json' })
  await top(page).getByRole('button', { name: '仓库', exact: true }).click()
  await expect(top(page).getByText('网络异常')).toBeVisible()
  trouble.wrong = undefined
  await top(page).getByRole('button', { name: '点击重试' }).click()
  await expect(top(page).getByText('卡社仓库')).toBeVisible()
  await page.goBack()

  Object.assign(trouble, { wrong: /AddressList/, type: 'text/javascript' }) // nobody can tell it from the file
  await top(page).getByRole('button', { name: '地址管理', exact: true }).click()
  await expect(top(page).getByText('网络异常')).toBeVisible()
  // The two words were accepted as a script and are no valid code. Here the retry leads to the
  // question to reload, and the fresh page has to get the right file.
  trouble.wrong = undefined
  await top(page).getByRole('button', { name: '点击重试' }).click()
  await page.getByRole('button', { name: '重新加载' }).click()
  await expect(top(page).getByText('收货人').first()).toBeVisible(SLOW)
  complaints.length = 0 // the browser's, about what it couldn't have
})

test('a phone without room opens every page, and takes new builds', async ({ page, context, folder, baseURL }) => {
  test.setTimeout(120_000)
  const devtools = await context.newCDPSession(page)
  // The limit is set before the first visit, so the worker meets it while installing. An origin
  // has no slash at its end, but the server's address does.
  await devtools.send('Storage.overrideQuotaForOrigin', { origin: baseURL!.replace(/\/$/, ''), quotaSize: 100_000 })
  await loggedIn(page)
  await page.goto('/')
  await workerCame(page)
  await page.goto('/')
  await top(page).getByRole('button', { name: '我的', exact: true }).click()
  await top(page).getByRole('button', { name: '仓库', exact: true }).click()
  await expect(top(page).getByText('卡社仓库')).toBeVisible()
  release(folder, '1')
  await page.goto('/')
  expect(await buildOf(page)).toBe('1')
})

test('the app starts where the browser forbids storage', async ({ page }) => {
  await page.addInitScript(() => {
    for (const storage of ['localStorage', 'sessionStorage', 'caches']) {
      Object.defineProperty(window, storage, {
        // The mere mention of such a storage throws, before a method of it is called, so a check
        // whether it exists would fail as well.
        get() {
          throw new DOMException('forbidden', 'SecurityError')
        },
      })
    }
  })
  await page.goto('/')
  await expect(top(page).locator('.product-card').first()).toBeVisible()
})

test('an iPhone has a dark picture for its start', async ({ page }) => {
  // Safari on an iPhone has this property, and false means that the page wasn't opened from the
  // home screen.
  await page.addInitScript(() => Object.assign(navigator, { standalone: false }))
  await page.goto('/')
  const link = page.locator('link[rel="apple-touch-startup-image"]')
  // A link in the head is not visible, so waiting for the usual state would not end.
  await link.waitFor({ state: 'attached' })
  const { size, corner, wanted } = await link.evaluate(async (link: HTMLLinkElement) => {
    const picture = new Image()
    picture.src = link.href
    await picture.decode()
    const canvas = document.createElement('canvas').getContext('2d')!
    canvas.drawImage(picture, 0, 0)
    return {
      size: [picture.width, picture.height],
      corner: [...canvas.getImageData(0, 0, 1, 1).data],
      wanted: [screen.width * devicePixelRatio, screen.height * devicePixelRatio],
    }
  })
  // The picture must fit the screen in real pixels: 390 points at a ratio of 3 want 1170.
  expect(size).toEqual(wanted)
  // Red, green, blue and opacity of the first pixel: nearly black, and not transparent.
  expect(corner).toEqual([21, 19, 22, 255])
})
