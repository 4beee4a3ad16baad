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

/** Loads the app anew from the server's latest build, which the worker fetches first; without a network it says so. */
export async function startAnew(): Promise<boolean> {
  try {
    await whileLoading(fetchLatest)
  } catch {
    void toast('网络异常，请检查网络后重试')
    return false
  }
  keepTyped()
  location.reload()
  return true
}

async function fetchLatest() {
  const worker = await navigator.serviceWorker?.getRegistration()
  await worker?.update()
  const next = worker?.installing ?? worker?.waiting
  if (!next) return
  await new Promise<void>((done, fail) => {
    next.addEventListener('statechange', () => {
      if (next.state === 'activated') done()
      if (next.state === 'redundant') fail()
    })
  })
}

/**
 * For code that can't be had. While the server answers, a newer build has taken its place, or the browser remembers that it
 * failed once: then only a fresh start brings it.
 */
export async function offerFreshStart(): Promise<void> {
  const isOnline = await fetch('/', { method: 'HEAD', cache: 'no-store' }).then(
    ({ ok }) => ok,
    () => false,
  )
  if (!isOnline) return toast('网络异常，请检查网络后重试')
  const content = '应用需要重新加载后才能继续，已填写的文字会保留'
  if (await modal({ content, confirmText: '重新加载', cancelText: '稍后再说' })) await startAnew()
}
