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
import type { Envelope, Id } from '@/api/endpoint'
import type { openPage } from '@/platform/pages'
import { STATUS } from './wording'

type PageRoute = Parameters<typeof openPage>[0]

/** What tells the pages of card-key breaks and of lucky boxes apart; all else is one design. */
export interface BreakKind {
  /** How the pages that both share are told which it is. */
  type: 0 | 1
  load: (id: Id) => Promise<Envelope<CardBreak>>
  loadPurchases: (id: Id) => Promise<Envelope<PurchaseRecord[]>>
  /** Without it the figures change only with a new record. */
  loadCounters?: (id: Id) => Promise<Envelope<BreakCounters>>
  /** The event by which a shop puts another product into the page. */
  switchEvent: string
  /** By these the shop and the share sheet know where they were opened. */
  shopSource: 1 | 2
  sharePage: 1 | 3
  legalText: 'CKHGWA' | 'FHHGWA'
  orderPage: PageRoute
  recordsPage: PageRoute
  keysPage: PageRoute
  /** Beside the price: before the time that is left, and in its place once the sale is over. */
  ends: string
  colon: string
  statuses: Record<number, string>
  service: string
  keys: string
}

export const CARD_KEY: BreakKind = {
  type: 0,
  load: (id) => getOpenCardDetail(id),
  loadPurchases: getOpenCardBuyHistory,
  loadCounters: (id) => openCardNumInfo(id),
  switchEvent: 'td_sonPageData',
  shopSource: 1,
  sharePage: 1,
  legalText: 'CKHGWA',
  orderPage: 'pages/tear_down_card/tear_down_card_order',
  recordsPage: 'pages/tear_down_card/my_open_card/open_card_list',
  keysPage: 'pages/tear_down_card/my_open_card/carmi_list',
  ends: '距结束',
  colon: '∶',
  statuses: {
    [STATUS.awaitingReport]: '待商家上传报告',
    [STATUS.failed]: '拆卡未组齐',
    [STATUS.awaitingOpening]: '待商家拆卡',
  },
  service: '咨询客服',
  keys: '我的卡密',
}

export const LUCKY_BOX: BreakKind = {
  type: 1,
  load: getOpenCardFuHeDetail,
  loadPurchases: getOpenCardFuHeBuyHistory,
  switchEvent: 'fuhe_sonPageData',
  shopSource: 2,
  sharePage: 3,
  legalText: 'FHHGWA',
  orderPage: 'pages/tear_down_card/fuhe/tear_down_card_fuhe_order',
  recordsPage: 'pages/tear_down_card/fuhe/open_card_fuhe_list',
  keysPage: 'pages/tear_down_card/fuhe/carmi_fuhe_list',
  ends: '距离结束还剩',
  colon: ':',
  statuses: {
    [STATUS.awaitingReport]: '待商家上传报告',
    [STATUS.published]: '拼团已结束',
    [STATUS.failed]: '未组齐',
    [STATUS.awaitingOpening]: '待商家拆卡',
  },
  service: '客服',
  keys: '卡密',
}
