/// <reference lib="webworker" />
/**
 * Keeps the app's own files on the phone, so that it starts without a network. Whatever else the app asks for goes past it
 * untouched: what a server says, payments and addresses with a token are never kept.
 */
declare const self: ServiceWorkerGlobalScope
/** The build writes its own name, and the files without which the app can't start or show a tab: the first one begins it. */
declare const __BUILD__: string
declare const __FRAME__: [string, ...string[]]

export {}

const PAGE = '/'
const FILES = /^\/(assets|static\/images)\//
const NAMED_BY_CONTENT = /^\/assets\//

const pathOf = (request: Request) => new URL(request.url).pathname
/** Pages ask for scripts with an origin, the worker without one; some servers say that this makes a difference. */
const find = (request: Request | string, cacheName?: string) =>
  caches.match(request, { ignoreVary: true, cacheName }).catch(() => undefined)

async function install() {
  const frame = __FRAME__
  const page = await fetch(PAGE, { cache: 'no-cache' })
  const text = await page.text()
  if (!text.includes(frame[0])) throw new Error('the server has another build by now')
  const areKept = await Promise.all(
    frame.map(async (file) => {
      const request = new Request(file)
      return keep(request, await get(request))
    }),
  )
  // Only its text: browsers refuse a page whose answer came over a redirect, as some firewalls send it.
  if (areKept.every(Boolean)) await keep(PAGE, new Response(text, { headers: page.headers }))
  await self.skipWaiting()
}

/** What browsers call an answer that breaks off. iPhones name it as they name a full disk: there it counts as no room. */
const BROKEN = ['AbortError', 'NetworkError']

/**
 * Whether there was room for it. Full storage harms nobody; an answer that breaks off fails. It is told by the error's name:
 * with a second copy of the answer to look at, one start in twenty after an update hung.
 */
async function keep(request: Request | string, reply: Response): Promise<boolean> {
  try {
    await (await caches.open(__BUILD__)).put(request, reply)
    return true
  } catch (error) {
    if (BROKEN.includes((error as Error).name)) throw error
    return false
  }
}

/** What an earlier build has left on the phone isn't fetched again. */
async function get(request: Request): Promise<Response> {
  const isLasting = NAMED_BY_CONTENT.test(pathOf(request))
  const left = isLasting && (await find(request))
  if (left && isFile(request, left)) return left
  const reply = await fetch(request, { cache: isLasting ? 'default' : 'no-cache' })
  if (isFile(request, reply)) return reply
  const fresh = await fetch(request, { cache: 'reload' }) // the browser may remember what was wrong only once
  if (isFile(request, fresh)) return fresh
  throw new Error(`no such file: ${request.url}`)
}

/** Where a file is missing or a server is in trouble, many answer with the app's page or some words, and call it a success. */
function isFile(request: Request, { ok, headers }: Response): boolean {
  const type = headers.get('content-type') ?? ''
  const path = pathOf(request)
  if (path.endsWith('.js')) return ok && type.includes('javascript')
  if (path.endsWith('.css')) return ok && type.includes('css')
  return ok && !/html|json/.test(type)
}

/** Pages that are open still need the files of the build before. One that never came whole was no such build. */
async function takeOver() {
  const others = (await caches.keys()).filter((build) => build !== __BUILD__)
  const pages = await Promise.all(others.map((build) => find(PAGE, build)))
  const before = others.filter((_, index) => pages[index]).at(-1)
  await Promise.all(others.filter((build) => build !== before).map((build) => caches.delete(build)))
  await self.clients.claim()
}

const startPage = async (request: Request) => (await find(PAGE, __BUILD__)) ?? fetch(request)

async function file(request: Request) {
  const kept = await find(request, __BUILD__)
  if (kept) return kept
  const reply = await get(request)
  await keep(request, reply.clone())
  return reply
}

self.addEventListener('install', (event) => event.waitUntil(install()))
// From a page that waits for this build. Browsers ask the former worker only once to stop, and any request keeps it awake.
self.addEventListener('message', (event) => event.waitUntil(self.skipWaiting()))
self.addEventListener('activate', (event) => event.waitUntil(takeOver()))
self.addEventListener('fetch', (event) => {
  const { request } = event
  const { origin, pathname } = new URL(request.url)
  if (origin !== location.origin || request.method !== 'GET') return
  if (request.mode === 'navigate') {
    if (pathname === PAGE || pathname.startsWith('/pages/')) event.respondWith(startPage(request))
  } else if (FILES.test(pathname) && request.cache !== 'reload') event.respondWith(file(request))
})
