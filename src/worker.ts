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
/** Pages ask for scripts with an origin, the worker without one; some servers say that this makes a difference. */
const ANY = { ignoreVary: true }

async function install() {
  const frame = __FRAME__
  const kept = await caches.open(__BUILD__)
  const page = await fetch(PAGE, { cache: 'no-cache' })
  if (!(await page.clone().text()).includes(frame[0])) throw new Error('the server has another build by now')
  await Promise.all([kept.put(PAGE, page), ...frame.map((file) => fetchInto(kept, new Request(file)))])
  await self.skipWaiting()
}

/** What an earlier build has left on the phone isn't fetched again. */
async function fetchInto(kept: Cache, request: Request): Promise<Response> {
  const isLasting = NAMED_BY_CONTENT.test(new URL(request.url).pathname)
  const reply =
    (isLasting && (await caches.match(request, ANY))) ||
    (await fetch(request, { cache: isLasting ? 'default' : 'no-cache' }))
  // Many web servers answer with the app's page where a file is missing.
  const isFile = reply.ok && !reply.headers.get('content-type')?.startsWith('text/html')
  if (!isFile) throw new Error(`no such file: ${request.url}`)
  await kept.put(request, reply.clone())
  return reply
}

/** Pages that are open still need the files of the build before. */
async function takeOver() {
  const builds = await caches.keys()
  await Promise.all(builds.slice(0, -2).map((build) => caches.delete(build)))
  await self.clients.claim()
}

async function startPage(request: Request) {
  return (await (await caches.open(__BUILD__)).match(PAGE)) ?? fetch(request)
}

async function file(request: Request) {
  const kept = await caches.open(__BUILD__)
  return (await kept.match(request, ANY)) ?? fetchInto(kept, request)
}

self.addEventListener('install', (event) => event.waitUntil(install()))
self.addEventListener('activate', (event) => event.waitUntil(takeOver()))
self.addEventListener('fetch', (event) => {
  const { request } = event
  const { origin, pathname } = new URL(request.url)
  if (origin !== location.origin || request.method !== 'GET') return
  if (request.mode === 'navigate') {
    if (pathname === PAGE || pathname.startsWith('/pages/')) event.respondWith(startPage(request))
  } else if (FILES.test(pathname)) event.respondWith(file(request))
})
