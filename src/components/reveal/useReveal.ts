import { computed, onScopeDispose, reactive, toRefs } from 'vue'
import { AWARD } from '@/api/codes'
import type { Amount, Id } from '@/api/endpoint'
import { hideToast } from '@/platform/dialogs'
import { onHide } from '@/platform/pages'
import { atRest } from '@/platform/rest'
import { playSound, prepareSound } from '@/platform/sound'
import { appLocalImageUrl } from '@/services/pictures'
import { thumb } from '@/utils/pictures'

/** `product_id`: see `AWARD` where no product was won. */
export interface Prize {
  product_id?: Id
  image?: string
  level?: string
  store_name?: string
  gift_score?: Amount
}

const SPECIAL = ['A赏', 'B赏', 'C赏', '进度赏']
export const isBlank = ({ product_id }: Prize) => Number(product_id) === AWARD.nothing
export const isSpecial = ({ level = '' }: Prize) => SPECIAL.includes(level)
const MOMENT = 1800
const prepare = () => prepareSound('tear', 'fanfare')
const prizePicture = (image: string) => appLocalImageUrl(thumb(image, 440, 310))
/** Until the next prize comes out. */
const pauseAfter = (prize: Prize) => (isSpecial(prize) ? 2000 : 500)

/**
 * Prizes come out: a bag is torn open, then they appear one by one, and the special ones are given their time.
 *
 *     const PrizeReveal = popup(() => import('@/components/reveal/PrizeReveal.vue'))
 *     const reveal = useReveal()
 *     reveal.show(won.map((prize) => ({ ...prize, level: prize.award_product_level })))
 *
 *     <PrizeReveal :open="reveal.isOpen" :reveal="reveal" />
 *
 * Prizes that are still to be fetched are added one at a time, between `begin` and `finish`. A new reveal takes the place
 * of the one on show, and a page that goes out of sight shows all that is there.
 */
export function useReveal() {
  const state = reactive({
    stage: 'closed' as 'closed' | 'bag' | 'prizes',
    prizes: [] as Prize[],
    /** How many there will be. */
    count: 0,
    /** A special one has just come out: the plain ones step back. */
    isMoment: false,
    isTrial: false,
    /** Skipped: nothing moves any more. */
    isStill: false,
    run: 0,
  })
  const timers = new Set<ReturnType<typeof setTimeout>>()
  const later = (pause: number, step: () => void) => void timers.add(setTimeout(step, pause))
  const cancel = () => {
    timers.forEach(clearTimeout)
    timers.clear()
    state.isMoment = false
  }
  let waiting: Prize[] = []
  let opened: (goesOn: boolean) => void = () => {}

  /** Tears the bag open. False when another reveal has taken its place meanwhile, or the buyer has left. */
  function begin(count: number, isTrial = false): Promise<boolean> {
    close()
    hideToast()
    prepare()
    Object.assign(state, { stage: 'bag', count, isTrial, isStill: false, run: state.run + 1 })
    return new Promise((done) => {
      opened = done
    })
  }

  /** The bag is open, or was skipped. */
  function bagEnded(isSkipped: boolean) {
    if (state.stage !== 'bag') return
    state.stage = 'prizes'
    state.isStill = isSkipped
    opened(true)
  }

  function add(prize: Prize, sounds = isSpecial(prize)) {
    if (state.stage === 'closed') return
    state.prizes.push(prize)
    if (isSpecial(prize) && !state.isStill) {
      state.isMoment = true
      later(MOMENT, () => {
        state.isMoment = false
      })
    }
    if (sounds && !state.isStill) later(500, () => playSound('fanfare'))
  }

  /** No more will come: what is there is all, and where nothing is, nothing stays open. */
  function finish() {
    state.count = state.prizes.length
    if (!state.count) close()
  }

  /** Prizes that are all there. */
  async function show(won: Prize[]) {
    if (!won.length) return
    for (const { image } of won) if (image) new Image().src = prizePicture(image) // there when its card turns
    if (!(await begin(won.length))) return
    waiting = [...won]
    if (state.isStill) return skip()
    let pause = 0
    for (const prize of won) {
      later(pause, () => add(waiting.shift()!))
      pause += pauseAfter(prize)
    }
  }

  /** All at once. */
  function skip() {
    cancel()
    state.isStill = true
    state.prizes.push(...waiting)
    waiting = []
  }

  function close() {
    cancel()
    state.stage = 'closed'
    state.prizes = []
    waiting = []
    opened(false)
  }

  atRest(prepare)
  onHide(() => {
    if (state.stage === 'bag') bagEnded(true)
    else if (state.stage === 'prizes') skip()
  })
  onScopeDispose(close)

  return reactive({
    ...toRefs(state),
    isOpen: computed(() => state.stage !== 'closed'),
    isComplete: computed(() => state.stage === 'prizes' && state.prizes.length >= state.count),
    begin,
    bagEnded,
    add,
    finish,
    show,
    skip,
    close,
  })
}

export type Reveal = ReturnType<typeof useReveal>
