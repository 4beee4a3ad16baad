import { frameWidth, rpx } from '@/platform/rpx'
import { useLater } from './useLater'

interface Options {
  /** The card on top of the stack, an element of its own. */
  top: () => HTMLElement | null | undefined
  /** False: it can be moved but not thrown. */
  mayThrow: () => boolean
  /** It is out of sight; the next one takes its place. */
  thrown: () => void
  /** The moment at which it leaves the finger. */
  leaves?: () => void
}

const ASIDE = 285.5 // rpx from which a card flies on by itself
const AWAY = 420
const FLIGHT = 250
const TILT = 14 // degrees at the width of the screen

/**
 * Cards that a finger throws off their stack, in any direction. The handlers belong on the stack: `v-bind="handlers"`,
 * with `touch-action: none`. A card flies alone: a finger that comes meanwhile takes the next one once it lies there, so
 * that none goes unseen.
 */
export function useThrowStack({ top, mayThrow, thrown, leaves }: Options) {
  const later = useLater()
  let touch: { id: number; x: number; y: number } | undefined
  let isFlying = false

  /** Written straight to the element: a finger moves faster than components are drawn anew. */
  function place(card: HTMLElement, x: number, y: number, time = 0) {
    card.style.transition = time ? `transform ${time}ms ease-out, opacity ${time}ms ease-in` : 'none'
    card.style.transform = `translate3d(${x}px, ${y}px, 0) rotate(${(x / frameWidth.value) * TILT}deg)`
  }

  function onPointerdown({ pointerId: id, clientX: x, clientY: y, isPrimary, currentTarget }: PointerEvent) {
    if (!isPrimary) return
    touch = { id, x, y }
    ;(currentTarget as HTMLElement).setPointerCapture(id)
  }

  function onPointermove({ pointerId, clientX, clientY }: PointerEvent) {
    const card = top()
    if (!card || touch?.id !== pointerId) return
    if (isFlying) return void Object.assign(touch, { x: clientX, y: clientY })
    const [x, y] = [clientX - touch.x, clientY - touch.y]
    if (!mayThrow()) return place(card, x / 4, y / 4)
    if (Math.abs(x) <= rpx(ASIDE) && Math.abs(y) <= rpx(AWAY)) return place(card, x, y)
    touch = undefined
    isFlying = true
    place(card, x * 5, y * 5, FLIGHT)
    card.style.opacity = '0'
    leaves?.()
    later(FLIGHT, () => {
      isFlying = false
      thrown()
    })
  }

  function release({ pointerId }: PointerEvent) {
    const card = top()
    if (touch?.id !== pointerId) return
    touch = undefined
    if (card && !isFlying) place(card, 0, 0, FLIGHT)
  }

  return { handlers: { onPointerdown, onPointermove, onPointerup: release, onPointercancel: release } }
}
