import type { Address } from '@/api/shared'
import { answerSlot } from '@/platform/pages'

/** What the address list hands to the page that asked for an address: none when the last one has been deleted. */
export const chosenAddress = answerSlot<Address | undefined>('addressInfo')

const CITY_PROVINCES = ['北京', '天津', '上海', '重庆']

/** The place in one line; a city that is its own province is named once. */
export function placeOf({ province = '', city = '', district = '', detail = '' }: Partial<Address>): string {
  const named = CITY_PROVINCES.some((name) => province.includes(name))
  return province + (named ? '' : city) + district + detail
}
