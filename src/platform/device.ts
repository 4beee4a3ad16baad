import { callPlugin, type Platform, platform, plugin } from './native'
import { frameWidth } from './rpx'
import { getStorage, setStorage } from './storage'

export interface DeviceInfo {
  platform: Platform
  brand: string
  model: string
  /** The system's name and version. */
  system: string
  /** The browser engine's name and version. */
  engine: string
  deviceId: string
  statusBarHeight: number
  /** The app's own frame, which is narrower than a wide screen. */
  windowWidth: number
  windowHeight: number
  screenWidth: number
  screenHeight: number
  /** How far notches and home bars reach into the screen. */
  safeArea: Record<(typeof SIDES)[number], number>
  /** Only a phone's own plug-in tells these. */
  imei?: string
  uuid?: string
  oaid?: string
  idfa?: string
}

const SIDES = ['top', 'right', 'bottom', 'left'] as const
const LEAST_STATUS_BAR = 24

export function deviceInfo(): DeviceInfo {
  const agent = navigator.userAgent
  const [, system = 'Android', model = ''] = agent.match(/(Android [\d.]+)(?:; ([^;)]+))?/) ?? []
  const insets = safeArea()
  return {
    platform: platform(),
    brand: '',
    model,
    system,
    engine: agent.match(/(?:Chrome|Version)\/[\d.]+/)?.[0] ?? '',
    deviceId: deviceId(),
    statusBarHeight: Math.max(LEAST_STATUS_BAR, insets.top),
    windowWidth: frameWidth.value,
    windowHeight: innerHeight,
    screenWidth: screen.width,
    screenHeight: screen.height,
    safeArea: insets,
    ...callPlugin<Partial<DeviceInfo>>(plugin('device'), 'info'),
  }
}

/** A browser has no name of its own for the device, so it gets one that stays. */
function deviceId(): string {
  const key = 'device_id'
  const known = getStorage<string>(key)
  if (known) return known
  const bytes = [...crypto.getRandomValues(new Uint8Array(16))]
  const id = bytes.map((byte) => byte.toString(16).padStart(2, '0')).join('')
  setStorage(key, id)
  return id
}

/** Only styles can read the insets. */
function safeArea(): DeviceInfo['safeArea'] {
  const probe = document.createElement('div')
  probe.style.position = 'fixed'
  for (const side of SIDES) probe.style.setProperty(`padding-${side}`, `env(safe-area-inset-${side})`)
  document.body.append(probe)
  const style = getComputedStyle(probe)
  const inset = (side: string) => Number.parseFloat(style.getPropertyValue(`padding-${side}`)) || 0
  const insets = { top: inset('top'), right: inset('right'), bottom: inset('bottom'), left: inset('left') }
  probe.remove()
  return insets
}

// --- The running app -----------------------------------------------------------------------------------------------

export interface AppInfo {
  /** The installed version's name. */
  version: string
  name: string
  appId: string
  channel: string
}

const runtime = <T>(method: string, ...args: unknown[]) => callPlugin<T>(plugin('runtime'), method, ...args)

/** The app runs in a shell of its own, which an installer renews. A browser fetches what is new by itself. */
export const isInstalled = () => plugin('runtime') !== undefined

export const appInfo = (): AppInfo => ({
  version: '265.0000',
  name: 'Lumivex',
  appId: import.meta.env.VITE_APP_ID || '__UNI__LUMIVEX',
  channel: 'h5',
  ...runtime<Partial<AppInfo>>('info'),
})

const LAUNCH_KEY = 'launch'
let launched = takeLaunchKey()

/** What the app was called with from outside: a link or a text. In a browser the start address carries it as `?launch=`. */
export const launchArguments = (): string => runtime<string>('launchArguments') ?? launched
/** "scheme" while there are arguments to follow. */
export const launcher = (): string => runtime<string>('launcher') ?? (launched && 'scheme')

export function clearLaunchArguments(): void {
  launched = ''
  runtime('clearLaunchArguments')
}

/** The key leaves the address, or each reload would follow the same link again. */
function takeLaunchKey(): string {
  const address = new URL(location.href)
  const given = address.searchParams.get(LAUNCH_KEY)
  if (given === null) return ''
  address.searchParams.delete(LAUNCH_KEY)
  history.replaceState(history.state, '', address)
  return given
}

// A browser has none of these, and does without.
export const setBadge = (count: number): void => void runtime('setBadge', count)
export const lockPortrait = (): void => void runtime('lockPortrait')
export const setInterfaceStyle = (style: 'light' | 'dark'): void => void runtime('setInterfaceStyle', style)
export const closeWaitingScreen = (): void => void runtime('closeWaitingScreen')
export const quit = (): void => void runtime('quit')
