import { getCurrentScope, onScopeDispose } from 'vue'
import { emitEvent, onEvent } from './events'
import { callPlugin, plugin } from './native'

export interface WebMessage {
  data: unknown
  /** The site that the frame was made for, and that has sent this. */
  origin: string
}

const EVENT = 'web_message'
/** What the browser calls the site of a frame that is kept apart from its own. */
export const APART = 'null'
type Hear = (message: WebMessage) => void
const frames = new Map<HTMLIFrameElement, { site: string; hear: Hear }>()
const tellAll: Hear = (message) => emitEvent(EVENT, message)

/**
 * Lets a web page in a frame of the app post messages to it, as long as the frame shows `allowedOrigin`. It ends with
 * `stop`, and with the component that registers the frame. Everybody hears them, or `hear` alone.
 */
export function registerFrame(frame: HTMLIFrameElement, allowedOrigin: string, hear = tellAll): () => void {
  if (!frames.size) addEventListener('message', receive)
  frames.set(frame, { site: allowedOrigin, hear })
  const stop = () => {
    frames.delete(frame)
    if (!frames.size) removeEventListener('message', receive)
  }
  if (getCurrentScope()) onScopeDispose(stop)
  return stop
}

/** Any window can post to this one: only known frames are heard, and only while they show the site they were made for. */
function receive({ source, origin, data }: MessageEvent): void {
  if (!source) return
  for (const [frame, { site, hear }] of frames) {
    if (frame.contentWindow === source && origin === site) hear({ data, origin })
  }
}

/** Tells a registered frame something; only the site that the frame was made for can hear it. */
export function postToFrame(frame: HTMLIFrameElement, message: unknown): void {
  const { site } = frames.get(frame) ?? {}
  if (site) frame.contentWindow?.postMessage(message, site === APART ? '*' : site)
}

export const onWebMessage = (listener: (message: WebMessage) => void): (() => void) => onEvent(EVENT, listener)

/** Forgets what the phone has kept of web pages. A browser looks after that itself. */
export const clearWebCache = (): void => void callPlugin(plugin('webview'), 'clearCache')

const TWO_TAPS = 500
let lastOpened = { url: '', time: 0 }

/** Opens a web address outside the app, once for two quick taps; any other kind opens nothing and gives false. */
export function openInBrowser(url: string): boolean {
  if (!/^https?:\/\//i.test(url)) return false
  const isSecondTap = url === lastOpened.url && Date.now() - lastOpened.time < TWO_TAPS
  if (!isSecondTap) window.open(url, '_blank', 'noopener')
  lastOpened = { url, time: Date.now() }
  return true
}
