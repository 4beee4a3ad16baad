import { callPlugin, plugin } from './native'

/** What a phone does besides showing pages. */

/** Offers to call the number: the phone's own app does it. */
export function dial(number: string): void {
  location.href = `tel:${number.replace(/[^\d+*#]/g, '')}`
}

export interface Scan {
  /** The kind of code. */
  scanType: string
  result: string
}
/** Opens the code scanner. It fails where there is none, and when the user closes it. */
export const scanCode = async (): Promise<Scan> =>
  (await callPlugin<Promise<Scan>>(plugin('scanner'), 'scan')) ?? Promise.reject(new Error('There is no scanner'))
