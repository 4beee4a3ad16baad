import { getCurrentScope, onScopeDispose } from 'vue'
import { emitEvent, onEvent } from './events'

export interface WebMessage {
  data: unknown
  /** The site that the frame was made for, and that has sent this. */
  origin: string
}

const EVENT = 'web_message'
const frames = new Map<HTMLIFrameElement, string>()

/**
 * Lets a web page in a frame of the app post messages to it, as long as the frame shows `allowedOrigin`. It ends with
 * `stop`, and with the component that registers the frame.
 */
export function registerFrame(frame: HTMLIFrameElement, allowedOrigin: string): () => void {
  if (!frames.size) addEventListener('message', receive)
  frames.set(frame, allowedOrigin)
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
  for (const [frame, allowed] of frames) {
    if (frame.contentWindow === source && origin === allowed) emitEvent(EVENT, { data, origin } satisfies WebMessage)
  }
}

/** Tells a registered frame something; only the site that the frame was made for can hear it. */
export function postToFrame(frame: HTMLIFrameElement, message: unknown): void {
  const site = frames.get(frame)
  if (site) frame.contentWindow?.postMessage(message, site)
}

export const onWebMessage = (listener: (message: WebMessage) => void): (() => void) => onEvent(EVENT, listener)

/** Opens a web address outside the app; any other kind of address opens nothing and gives false. */
export function openInBrowser(url: string): boolean {
  if (!/^https?:\/\//i.test(url)) return false
  window.open(url, '_blank', 'noopener')
  return true
}
