import { parseUrl } from '@/platform/address'

/** The server writes bubble colours with "#" or without; whatever else came must not get into a style. */
export function bubbleColour(text: string | undefined): string {
  const colour = /^#?([\da-f]{6})$/i.exec(text ?? '')?.[1]
  return colour ? `#${colour}` : ''
}

/** Others' badges: an address without encryption would tell the whole network who watches. */
export function badgeAddress(text = ''): string {
  const url = text ? parseUrl(text, location.href) : undefined
  return url?.origin === location.origin || url?.protocol === 'https:' ? text : ''
}

/** For the banner that greets: a name of more than 8 characters is cut to 7. */
export function shortName(name: string): string {
  const letters = [...name]
  return letters.length > 8 ? `${letters.slice(0, 7).join('')}...` : name
}
