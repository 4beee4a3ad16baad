import { devHost } from './devHost'

export type Platform = 'android' | 'ios'
export type Plugin = Record<string, unknown>
/** What the shell around the app adds to a browser. Nothing in it can be relied on, so everything is looked up first. */
export interface Host {
  platform?: Platform
  plugins?: Record<string, Plugin>
}

function host(): Host {
  const real = (globalThis as { lumivexHost?: Host }).lumivexHost ?? {}
  if (!import.meta.env.DEV && import.meta.env.MODE !== 'test') return real
  const fake = devHost()
  return { ...fake, ...real, plugins: { ...fake.plugins, ...real.plugins } }
}

/** A browser counts as Android. */
export const platform = (): Platform => host().platform ?? 'android'

export const plugin = (name: string): Plugin | undefined => host().plugins?.[name]

/** One of the app's own, which have longer names on an iPhone. */
export const ownPlugin = (name: string) => plugin(platform() === 'ios' ? `TrackingUniPlugin-${name}` : name)

/** Calls a method if the plug-in is there and has it; otherwise nothing happens and the answer is empty. */
export function callPlugin<T = unknown>(from: Plugin | undefined, method: string, ...args: unknown[]): T | undefined {
  const run = from?.[method]
  return typeof run === 'function' ? (run.apply(from, args) as T) : undefined
}
