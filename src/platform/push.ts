import { callPlugin, plugin } from './native'

export interface PushMessage {
  message_type?: string
  url?: string
}

const TAP = 'lumivex:push'

/** The phone's address for messages: empty until it is registered, and always in a browser. */
export const pushClientId = (): string => callPlugin<string>(plugin('push'), 'clientId') ?? ''

/** Tells which message was tapped. The shell around the app, or a test, sends the tap as an event of the window. */
export function onPushTap(listener: (message: PushMessage) => void): () => void {
  const tapped = (event: Event) => listener((event as CustomEvent<PushMessage | null>).detail ?? {})
  addEventListener(TAP, tapped)
  return () => removeEventListener(TAP, tapped)
}
