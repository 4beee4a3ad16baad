import { ref } from 'vue'

/** Width of the app's frame in px: the screen's on a phone, a column's on a wide screen. */
export const frameWidth = ref(measure())
addEventListener('resize', () => {
  frameWidth.value = measure()
})

function measure(): number {
  return Math.min(innerWidth, 480)
}

/** Styles write 32rpx; this is the same length in px for code that places things itself. */
export const rpx = (length: number): number => (length * frameWidth.value) / 750

/** A length in rpx for a `style` attribute, where browsers don't know the unit. */
export const inCss = (length: string): string => length.replace(/(-?[\d.]+)rpx/g, 'calc($1 * var(--rpx))')
