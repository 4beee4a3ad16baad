import { type Ref, ref } from 'vue'

const FLICK = 0.3 // px a millisecond
const WHEEL_PAUSE = 500

/**
 * One step for each swipe, however quick they follow one another: browsers' own scrolling either runs past several places
 * or swallows every other flick. `drag` is how far, in px, the finger has pulled the track off its place. `pastEnd`: somebody
 * wants more. The host prevents what `move` hears: after two quick swipes browsers would swallow the next tap.
 */
export function useSwipes(
  track: Readonly<Ref<HTMLElement | null>>,
  current: Ref<number>,
  count: () => number,
  pastEnd: () => void,
) {
  const drag = ref(0)
  const isHeld = ref(false)
  let start = { y: 0, time: 0, drag: 0 }
  let wheeled = 0

  function step(by: number) {
    const last = count() - 1
    if (current.value + by > last) pastEnd()
    current.value = Math.min(last, Math.max(0, current.value + by))
  }

  function down({ touches, timeStamp }: TouchEvent) {
    if (!track.value || touches.length > 1) return
    // The last step may still be on its way: the finger catches it where it is.
    const { m42 } = new DOMMatrix(getComputedStyle(track.value).transform)
    start = { y: touches[0]!.clientY, time: timeStamp, drag: m42 + current.value * track.value.clientHeight }
    drag.value = start.drag
    isHeld.value = true
  }
  function move({ touches }: TouchEvent) {
    if (!isHeld.value) return
    const pulled = start.drag + touches[0]!.clientY - start.y
    const isEnd = pulled > 0 ? current.value === 0 : current.value === count() - 1
    drag.value = isEnd ? pulled / 3 : pulled
  }
  function up({ changedTouches, timeStamp, type }: TouchEvent) {
    if (!isHeld.value) return
    isHeld.value = false
    drag.value = 0
    const way = changedTouches[0]!.clientY - start.y
    const isMeant =
      Math.abs(way) > (track.value?.clientHeight ?? 0) / 4 || Math.abs(way) / (timeStamp - start.time) > FLICK
    if (type === 'touchend' && Math.abs(way) > 10 && isMeant) step(-Math.sign(way))
  }
  function wheel({ deltaY, timeStamp }: WheelEvent) {
    if (Math.abs(deltaY) < 4 || timeStamp - wheeled < WHEEL_PAUSE) return
    wheeled = timeStamp
    step(Math.sign(deltaY))
  }
  return { drag, isHeld, down, move, up, wheel }
}
