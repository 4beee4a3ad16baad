import { reactive, readonly } from 'vue'
import { topPage } from './pages'

export interface ToastOptions {
  icon?: 'success'
  /** How long it stays, in milliseconds. */
  duration?: number
}

export interface ModalOptions {
  title?: string
  content?: string
  confirmText?: string
  cancelText?: string
  confirmColor?: string
  cancelColor?: string
  /** `false`: only one button. */
  showCancel?: boolean
}

interface Note extends ToastOptions {
  text: string
  /** A loading mask: it blocks taps and stays until it is closed. */
  loading?: boolean
  /** The page that was on top when it came. */
  page?: number
}

interface Modal extends ModalOptions {
  answer: (confirmed: boolean) => void
}

const state = reactive<{ note?: Note; modals: Modal[] }>({ modals: [] })
export const dialogs = readonly(state)

let timer: ReturnType<typeof setTimeout> | undefined

/** Toast and loading mask share one place. Each showing gives its own `close`, which does nothing once another has come. */
function show(note: Note): () => void {
  clearTimeout(timer)
  state.note = { ...note, page: topPage.value?.id }
  const mine = state.note
  return () => {
    if (state.note === mine) state.note = undefined
  }
}

/** A short notice; an empty text shows none. It resolves when its time is over, for the step that follows it. */
export function toast(text: string, { icon, duration = 1500 }: ToastOptions = {}): Promise<void> {
  if (!text) return Promise.resolve()
  const close = show({ text, icon })
  return new Promise((done) => {
    timer = setTimeout(close, duration)
    setTimeout(done, duration)
  })
}

/** Blocks the screen until the returned `close` is called. */
export const loading = (text = '加载中'): (() => void) => show({ text, loading: true })

/** Closes whatever loading mask is up, for pages that open over a forgotten one. */
export function hideLoading(): void {
  if (state.note?.loading) state.note = undefined
}

/** What a closed page still waits for must not block the one below. */
export function dropLoading(page: number): void {
  if (state.note?.page === page) hideLoading()
}

/** Runs a task under a loading mask, which goes whatever happens. */
export async function whileLoading<T>(task: () => Promise<T>, text?: string): Promise<T> {
  const close = loading(text)
  try {
    return await task()
  } finally {
    close()
  }
}

/** Asks a question; resolves with true for the confirm button. Questions that overlap wait for one another. */
export function modal(options: ModalOptions): Promise<boolean> {
  return new Promise((done) => {
    state.modals.push({
      ...options,
      answer(confirmed) {
        state.modals.shift()
        done(confirmed)
      },
    })
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur() // the keyboard would cover the buttons
  })
}
