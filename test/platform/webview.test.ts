/*
 * Checks which window messages reach a listener and which addresses may be opened outside the app.
 * post() dispatches synchronously, so the expectations can follow at once.
 */
import { expect, test, vi } from 'vitest'
import { onWebMessage, openInBrowser, registerFrame } from '@/platform/webview'

const SITE = 'https://partner.example'

function frame(): HTMLIFrameElement {
  return document.body.appendChild(document.createElement('iframe'))
}
const post = (source: Window | null, origin: string, data: unknown) =>
  dispatchEvent(new MessageEvent('message', { source, origin, data }))

test('only a registered frame that shows its own site is heard', () => {
  const [known, foreign] = [frame(), frame()]
  const heard = vi.fn()
  onWebMessage(heard)
  const stop = registerFrame(known, SITE)

  post(foreign.contentWindow, SITE, 'another frame of the same site')
  // A frame keeps its window object when it navigates, so the origin has to match as well as the
  // source.
  post(known.contentWindow, 'https://evil.example', 'the frame after it went elsewhere')
  post(window, location.origin, 'the app itself')
  post(null, SITE, 'nobody')
  expect(heard).not.toHaveBeenCalled()

  post(known.contentWindow, SITE, 'hello')
  expect(heard.mock.calls).toEqual([[{ data: 'hello', origin: SITE }]])

  stop()
  post(known.contentWindow, SITE, 'too late')
  expect(heard).toHaveBeenCalledTimes(1)
})

test('only web addresses leave for the browser, and they never hold this window', () => {
  const open = vi.fn()
  vi.stubGlobal('open', open)
  for (const address of ['javascript:alert(1)//http://', 'data:text/html,x', 'weixin://http://a', '']) {
    expect(openInBrowser(address)).toBe(false)
  }
  expect(open).not.toHaveBeenCalled()
  expect(openInBrowser(SITE)).toBe(true)
  // With noopener the opened page gets no reference back to this window.
  expect(open).toHaveBeenCalledWith(SITE, '_blank', 'noopener')
})
