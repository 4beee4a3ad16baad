import { watch } from 'vue'
import { modal, toast, whileLoading } from './dialogs'
import { inFront } from './pages'
import { keepTyped } from './typed'

/** A worker keeps the app's files on the phone. It looks for a new build now and at each return: the next start has it. */
export async function keepOnPhone(): Promise<void> {
  if (!import.meta.env.PROD) return // files of the development server change all the time
  const worker = await navigator.serviceWorker?.register('/worker.js').catch(() => undefined)
  if (worker) watch(inFront, (front) => front && worker.update().catch(() => {}), { immediate: true })
}

const PATIENCE = 15_000 // ms

/** What fails or takes too long has no result. */
const inTime = <T>(task: Promise<T>): Promise<T | undefined> =>
  Promise.race([task.catch(() => undefined), new Promise<undefined>((done) => setTimeout(done, PATIENCE))])

const ask = (path: string) => inTime(fetch(path, { method: 'HEAD', cache: 'no-store' }))
const isOnline = async () => Boolean((await ask('/'))?.ok)

/** In trouble some servers answer for a file with a page of their own. */
async function hasFile(path: string): Promise<boolean> {
  const reply = await ask(path)
  return Boolean(reply?.ok && !reply.headers.get('content-type')?.includes('html'))
}

/** Whether the server has all files of its start page. While it is in trouble, what the phone has kept must stay. */
async function canStart(): Promise<boolean> {
  const page = await inTime(fetch('/', { cache: 'no-store' }).then((reply) => reply.text()))
  const files = page?.match(/\/assets\/[^"]+/g) ?? []
  return files.length > 0 && (await Promise.all(files.map(hasFile))).every(Boolean)
}

/** Loads the app anew from the server's latest build; without a network it says so. */
export async function startAnew(): Promise<boolean> {
  const isReady = await whileLoading(async () => {
    if (!(await isOnline())) return false
    if (await inTime(fetchLatest())) return true
    if (!(await canStart())) return false
    await inTime(forgetFiles())
    return true
  })
  if (!isReady) {
    void toast('网络异常，请检查网络后重试')
    return false
  }
  keepTyped()
  location.reload()
  return true
}

/** Whether the worker has brought another build. */
async function fetchLatest(): Promise<boolean> {
  const worker = await navigator.serviceWorker?.getRegistration()
  await worker?.update()
  const next = worker?.installing ?? worker?.waiting
  if (!next) return false
  return new Promise((done) => {
    const look = () => {
      if (next.state === 'installed') next.postMessage('take over')
      if (next.state === 'activated') done(true)
      if (next.state === 'redundant') done(false)
    }
    next.addEventListener('statechange', look)
    look()
  })
}

/**
 * The next start asks the server for everything, whatever the phone has kept: a file that came wrong once, or, on iPhones,
 * that a script couldn't be had.
 */
async function forgetFiles() {
  const loaded = [...document.querySelectorAll<HTMLLinkElement>('link[href*="/assets/"]')]
  await Promise.allSettled([
    navigator.serviceWorker?.getRegistration().then((worker) => worker?.unregister()),
    globalThis.caches?.keys().then((builds) => Promise.all(builds.map((build) => caches.delete(build)))),
    ...loaded.map(({ href }) => fetch(href, { cache: 'reload' }).then((reply) => reply.blob())),
  ])
}

/**
 * For code that can't be had. While the server answers, a newer build has taken its place, or the browser remembers that it
 * failed once: then only a fresh start brings it.
 */
export async function offerFreshStart(): Promise<void> {
  if (!(await isOnline())) return toast('网络异常，请检查网络后重试')
  const content = '应用需要重新加载后才能继续，已填写的文字会保留'
  if (await modal({ content, confirmText: '重新加载', cancelText: '稍后再说' })) await startAnew()
}
