import type { Query } from '@/platform/address'

/** After so many reconnects that nobody asked for, the user is asked. */
const MOST_RETRIES = 3

/** What the room's address says. */
export interface Entry {
  /** Opens the break; everybody else watches. */
  isOwner: boolean
  /** Card-key breaks and lucky boxes are recorded as a whole, the others round by round. */
  isCardKey: boolean
  productId: string
  merId: string
  /** The round to be recorded; 0 for none. */
  scheduleId: number
  /** Opened from the chicken box's page. */
  isFromBox: boolean
  isRetry: boolean
  /** The live was on air before the room was opened again. */
  hasBegun: boolean
  isFrontCamera: boolean
  /** How often the room has reconnected without being asked. */
  retries: number
  mayRetry: boolean
  /** The address that takes the same place again. */
  again: (now: { scheduleId: number; hasBegun: boolean; isFrontCamera: boolean; byItself: boolean }) => Query
}

export function readEntry(query: Record<string, string>): Entry {
  const { pageType, roomType, productId = '', mer_id, scheduleId, from } = query
  const retries = Number(query.retries) || 0
  return {
    isOwner: roomType === '0',
    isCardKey: pageType === '1',
    productId,
    merId: mer_id ?? '',
    scheduleId: Number(scheduleId) || 0,
    isFromBox: from === '1',
    isRetry: query.isRetry === '1',
    hasBegun: query.hasBegun === '1',
    isFrontCamera: query.isFrontCamera === '1',
    retries,
    mayRetry: retries < MOST_RETRIES,
    again: (now) => ({
      pageType,
      roomType,
      productId,
      mer_id,
      scheduleId: scheduleId === undefined && !now.scheduleId ? undefined : now.scheduleId,
      from,
      isRetry: 1,
      hasBegun: now.hasBegun ? 1 : undefined,
      isFrontCamera: now.isFrontCamera ? 1 : 0,
      retries: now.byItself ? retries + 1 : undefined,
    }),
  }
}
