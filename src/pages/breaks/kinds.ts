import {
  type BreakCounters,
  type CardBreak,
  getOpenCardBuyHistory,
  getOpenCardDetail,
  getOpenCardFuHeBuyHistory,
  getOpenCardFuHeDetail,
  openCardNumInfo,
  type PurchaseRecord,
} from '@/api/breaks'
import { BREAK_STATUS } from '@/api/codes'
import type { Envelope, Id } from '@/api/endpoint'
import { breakPages } from '@/services/breakPages'
import { isOn } from '@/utils/values'

/** What tells the pages of card-key breaks and of lucky boxes apart; all else is one design. */
export interface BreakKind {
  /** How the pages that both share are told which it is. */
  type: 0 | 1
  /** With a cart it tells what each of the cart's teams has left. */
  load: (id: Id, cartId?: Id) => Promise<Envelope<CardBreak>>
  loadPurchases: (id: Id) => Promise<Envelope<PurchaseRecord[]>>
  /** Without it the figures change only with a new record. */
  loadCounters?: (id: Id) => Promise<Envelope<BreakCounters>>
  /** The event by which a shop puts another product into the page. */
  switchEvent: string
  /** By these the shop and the share sheet know where they were opened. */
  shopSource: 1 | 2
  sharePage: 1 | 3
  legalText: 'CKHGWA' | 'FHHGWA'
  pages: ReturnType<typeof breakPages>
  /** Beside the price: before the time that is left, and in its place once the sale is over. */
  ends: string
  colon: string
  statuses: Record<number, string>
  service: string
  keys: string
}

export const CARD_KEY: BreakKind = {
  type: 0,
  load: getOpenCardDetail,
  loadPurchases: getOpenCardBuyHistory,
  loadCounters: (id) => openCardNumInfo(id),
  switchEvent: 'td_sonPageData',
  shopSource: 1,
  sharePage: 1,
  legalText: 'CKHGWA',
  pages: breakPages(0),
  ends: '距结束',
  colon: '∶',
  statuses: {
    [BREAK_STATUS.awaitingReport]: '待商家上传报告',
    [BREAK_STATUS.failed]: '拆卡未组齐',
    [BREAK_STATUS.awaitingOpening]: '待商家拆卡',
  },
  service: '咨询客服',
  keys: '我的卡密',
}

export const LUCKY_BOX: BreakKind = {
  type: 1,
  load: (id) => getOpenCardFuHeDetail(id),
  loadPurchases: getOpenCardFuHeBuyHistory,
  switchEvent: 'fuhe_sonPageData',
  shopSource: 2,
  sharePage: 3,
  legalText: 'FHHGWA',
  pages: breakPages(1),
  ends: '距离结束还剩',
  colon: ':',
  statuses: {
    [BREAK_STATUS.awaitingReport]: '待商家上传报告',
    [BREAK_STATUS.published]: '拼团已结束',
    [BREAK_STATUS.failed]: '未组齐',
    [BREAK_STATUS.awaitingOpening]: '待商家拆卡',
  },
  service: '客服',
  keys: '卡密',
}

/** Pages that both share are told `type`. */
export const kindOf = (type: unknown) => (isOn(type) ? LUCKY_BOX : CARD_KEY)
