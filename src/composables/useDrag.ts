import { ref } from 'vue'
import { frameWidth } from '@/platform/rpx'

export interface Point {
  x: number
  y: number
}

const TAP = 5 // px that a tap may move

/** For a button that a finger can also carry away: `v-bind="hand"`. Places are in px, from the app's own left edge. */
export function useDrag({ tapped, dropped }: { tapped: () => unknown; dropped: (at: Point) => unknown }) {
  const finger = ref<Point>()
  let begun: Point = { x: 0, y: 0 }
  let isCarried = false

  const pointOf = (event: PointerEvent) => ({
    x: event.clientX - (innerWidth - frameWidth.value) / 2,
    y: event.clientY,
  })
  const hand = {
    onPointerdown(event: PointerEvent) {
      ;(event.currentTarget as HTMLElement).setPointerCapture(event.pointerId)
      begun = pointOf(event)
      isCarried = false
    },
    onPointermove(event: PointerEvent) {
      if (!(event.currentTarget as HTMLElement).hasPointerCapture(event.pointerId)) return
      const at = pointOf(event)
      isCarried ||= Math.abs(at.x - begun.x) >= TAP || Math.abs(at.y - begun.y) >= TAP
      if (isCarried) finger.value = at
    },
    onPointerup(event: PointerEvent) {
      finger.value = undefined
      if (isCarried) dropped(pointOf(event))
    },
    onPointercancel() {
      finger.value = undefined
    },
    /** Keyboards tap too. */
    onClick() {
      if (!isCarried) tapped()
      isCarried = false
    },
  }
  /** `finger`: where it is while it carries the thing. */
  return { finger, hand }
}
