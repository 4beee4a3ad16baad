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
  /** When this has come, the question is over and goes by itself. */
  until?: Promise<unknown>
}

interface Note extends ToastOptions {
  text: string
  /** Nothing can be tapped meanwhile. */
  blocks?: boolean
  /** The page that was on top when it came. */
  page?: number
}

interface Modal extends ModalOptions {
  id: number
  answer: (confirmed: boolean) => void
}

const state = reactive<{ note?: Note; mask?: Note; modals: Modal[] }>({ modals: [] })
export const dialogs = readonly(state)

let timer: ReturnType<typeof setTimeout> | undefined

/** Each showing gives its own `close`, which does nothing once another has come. */
function show(place: 'note' | 'mask', note: Note): () => void {
  state[place] = { ...note, page: topPage.value?.id }
  const mine = state[place]
  return () => {
    if (state[place] === mine) state[place] = undefined
  }
}

/**
 * A short notice; an empty text shows none. It takes the place of a loading mask, but a mask that comes later leaves it to
 * be read. It resolves when its time is over, for the step that follows it.
 */
export function toast(text: string, { icon, duration = 1500 }: ToastOptions = {}): Promise<void> {
  if (!text) return Promise.resolve()
  hideLoading()
  clearTimeout(timer)
  const close = show('note', { text, icon })
  return new Promise((done) => {
    timer = setTimeout(close, duration)
    setTimeout(done, duration)
  })
}

/** For what speaks for itself, and would begin beneath the words. */
export function hideToast(): void {
  state.note = undefined
}

/** Blocks the screen until the returned `close` is called. */
export const loading = (text = '加载中', blocks = true): (() => void) => show('mask', { text, blocks })

/** Closes whatever loading mask is up, for pages that open over a forgotten one. */
export function hideLoading(): void {
  state.mask = undefined
}

/** What a closed page still waits for must not block the one below. */
export function dropLoading(page: number): void {
  if (state.mask?.page === page) hideLoading()
}

/**
 * Runs a task under a loading mask, which goes whatever happens. `blocks` false: it only says that the page is coming, and
 * whoever doesn't want to wait can leave it.
 */
export async function whileLoading<T>(task: () => Promise<T>, text?: string, blocks?: boolean): Promise<T> {
  const close = loading(text, blocks)
  try {
    return await task()
  } finally {
    close()
  }
}

let lastQuestion = 0

/** Asks a question; resolves with true for the confirm button. Questions that overlap wait for one another. */
export function modal(options: ModalOptions): Promise<boolean> {
  const id = ++lastQuestion
  return new Promise((done) => {
    const answer = (confirmed: boolean) => {
      state.modals = state.modals.filter((question) => question.id !== id)
      done(confirmed)
    }
    state.modals.push({ ...options, id, answer })
    void options.until?.then(() => answer(false))
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur() // the keyboard would cover the buttons
  })
}
