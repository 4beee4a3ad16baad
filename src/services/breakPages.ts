import { PRODUCT_TYPE } from '@/api/codes'
import { isOn } from '@/utils/values'

/** Card-key breaks and lucky boxes have pages of their own for the same things. */
const CARD_KEY = {
  detail: 'pages/tear_down_card/tear_down_card_details',
  order: 'pages/tear_down_card/tear_down_card_order',
  records: 'pages/tear_down_card/my_open_card/open_card_list',
  keys: 'pages/tear_down_card/my_open_card/carmi_list',
} as const
const LUCKY_BOX = {
  detail: 'pages/tear_down_card/fuhe/tear_down_card_fuhe_details',
  order: 'pages/tear_down_card/fuhe/tear_down_card_fuhe_order',
  records: 'pages/tear_down_card/fuhe/open_card_fuhe_list',
  keys: 'pages/tear_down_card/fuhe/carmi_fuhe_list',
} as const

/** By the `type` that the pages of both kinds are given: 1 is a lucky box. */
export const breakPages = (type: unknown) => (isOn(type) ? LUCKY_BOX : CARD_KEY)

export const breakPage = (product_type: unknown) => breakPages(Number(product_type) === PRODUCT_TYPE.luckyBox).detail
