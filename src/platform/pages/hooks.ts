import { type InjectionKey, inject, nextTick, onBeforeUnmount, onScopeDispose, watch } from 'vue'
import { app, type Hook, inFront, livePages, type Page, pageStack, topPage } from './stack'

/** A page's own view of itself, and what it hears of. */
export const PAGE: InjectionKey<Page> = Symbol('page')

export function usePage(): Page {
  const page = inject(PAGE)
  if (!page) throw new Error('usePage() outside a page')
  return page
}

const hook = (name: Hook) => (run: () => unknown) => {
  const hooks = usePage().hooks[name].add(run)
  onScopeDispose(() => hooks.delete(run))
}
const valueHook = (name: Hook) => (run: (value: number) => unknown) => hook(name)(run as () => unknown)
const addShow = hook('show')
/** Runs each time the page comes into sight; for a part that appears on a page in sight, also at once. */
export function onShow(run: () => unknown) {
  addShow(run)
  if (usePage() === shown) void nextTick(run)
}
export const onHide = hook('hide')
export const onPullDown = hook('pullDown')
export const onReachBottom = hook('reachBottom')
/** With how far the page is scrolled, in px. */
export const onPageScroll = valueHook('scroll')
/** Taps on the title bar's buttons, by their place. */
export const onBarButton = valueHook('barButton')
export const onUnload = onBeforeUnmount
/** Asked before the phone's own back and the title bar's, never for a `back()` of the code. True holds it. */
export const onSystemBack = (hold: () => boolean | Promise<boolean>) => hook('systemBack')(hold)

/** One hook's failure doesn't keep the others from running. */
export const fire = (page: Page, name: Hook, value?: number) =>
  Promise.all([...page.hooks[name]].map(async (run) => run(value)))

// --- Answers for pages below ---------------------------------------------------------------------------------------

export interface AnswerSlot<T> {
  name: string
  /** Only for the type. */
  value?: T
}

/** Names what a page can be given by one that was opened over it: `const chosenAddress = answerSlot<Address>('address')`. */
export const answerSlot = <T>(name: string): AnswerSlot<T> => ({ name })

export function onAnswer<T>(slot: AnswerSlot<T>, take: (value: T) => void) {
  const { answers } = usePage()
  answers.set(slot, take as (value: never) => void)
  onScopeDispose(() => answers.delete(slot))
}

/** Hands the value to the nearest page below that waits for it; false when none does. */
export function giveAnswer<T>(slot: AnswerSlot<T>, value: T): boolean {
  const take = pageStack()
    .slice(0, -1)
    .findLast((page) => page.answers.has(slot))
    ?.answers.get(slot)
  take?.(value as never)
  return take !== undefined
}

// --- Show and hide: a page covered by another is hidden, and so is the top one when the app leaves the front --------

let shown: Page | undefined
watch(
  () => (inFront.value && topPage.value?.state === 'ready' ? topPage.value : undefined),
  async (page) => {
    await nextTick() // the page's own set-up has run
    if (page === shown) return
    if (shown && livePages.value.includes(shown)) void fire(shown, 'hide')
    shown = page
    if (!page) return
    app.before?.show?.(page)
    void fire(page, 'show')
  },
  { flush: 'post' },
)
