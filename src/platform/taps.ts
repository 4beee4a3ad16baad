const REST = 500 // ms
const NEAR = 24 // px between two taps of one finger
const BUTTONS = 'button, a, label, input, [role="button"], [role="link"]'
const BACK = '[aria-label="返回"]'

/**
 * The second tap of a hasty finger is meant for the button that it has pressed: what has taken its place meanwhile, on this
 * page or another, hears nothing for half a second. Back is pressed on purpose, as fast as the pages slide away.
 */
export function heedHastyTaps(): void {
  let pressed: { button: Element; x: number; y: number; at: number } | undefined
  const isHasty = (button: Element | null, { clientX, clientY, timeStamp }: MouseEvent) => {
    if (!pressed || button === pressed.button || button?.matches(BACK)) return false
    const passed = timeStamp - pressed.at // none: a label hands its click on to its field
    return passed > 5 && passed < REST && Math.hypot(clientX - pressed.x, clientY - pressed.y) < NEAR
  }
  const heed = (event: MouseEvent) => {
    if (!event.detail) return // by a key or by code
    const button = (event.target as Element).closest(BUTTONS)
    if (isHasty(button, event)) {
      event.preventDefault()
      event.stopPropagation()
    } else pressed = button ? { button, x: event.clientX, y: event.clientY, at: event.timeStamp } : undefined
  }
  addEventListener('click', heed, { capture: true })
}
