/*
 * Checks which second click is swallowed after heedHastyTaps is installed, once, for the whole
 * document. tapAgain presses one button, then clicks at a chosen time and place, and tells whether
 * that click was heard.
 */
import { expect, test, vi } from 'vitest'
import { heedHastyTaps } from '@/platform/taps'

heedHastyTaps()

/** Another button has taken the place of the one that was pressed. */
function tapAgain({ after = 300, x = 103, label = '', same = false, detail = 1 }) {
  document.body.innerHTML = `<button>我想要</button><button aria-label="${label}">撤销想要</button>`
  const [first, second] = [...document.querySelectorAll('button')]
  const heard = vi.fn()
  const tap = (button: Element, at: number, clientX: number, detail = 1) => {
    const event = new MouseEvent('click', { bubbles: true, clientX, clientY: 600, detail })
    // timeStamp is read-only, so the event gets a property of its own.
    Object.defineProperty(event, 'timeStamp', { value: at })
    button.dispatchEvent(event)
  }
  tap(first!, 1000, 100)
  const next = same ? first! : second!
  next.addEventListener('click', heard)
  tap(next, 1000 + after, x, detail)
  return heard.mock.calls.length === 1
}

// By default another button is clicked 300 ms later and 3 px away, which is swallowed. 501 ms or
// 40 px are enough to be heard.
test.each([
  ['a hasty finger', {}, false],
  ['half a second later', { after: 501 }, true],
  ['elsewhere', { x: 140 }, true],
  ['the same button', { same: true }, true],
  ['back', { label: '返回' }, true],
  ['a label hands its click on', { after: 0 }, true],
  ['a key', { detail: 0 }, true],
])('%s', (_, tap, isHeard) => expect(tapAgain(tap)).toBe(isHeard))
