/** What the server's numbers mean, for the app and the local server. The types of the endpoints say which field holds which. */

/** `product_type`; the `activity_type` and the `order_type` of what the mall sells count alike. */
export const PRODUCT_TYPE = {
  goods: 0,
  flashSale: 1,
  presale: 2,
  assistance: 3,
  groupBuying: 4,
  teamBreak: 6,
  prizeDraw: 7,
  chickenBox: 8,
  cardKey: 9,
  luckyBox: 11,
  blessingBox: 13,
  fancyCard: 14,
} as const

/** `is_live` of a live room. */
export const ROOM_STATUS = { ready: 0, live: 1, ended: 2 } as const

/** `open_card_status`: where a card-key break or a lucky box stands. */
export const BREAK_STATUS = { onSale: 1, awaitingReport: 2, published: 3, failed: 4, awaitingOpening: 5 } as const

/** What has become of a purchase in a break; the tabs of the records ask for it by the same numbers. */
export const PURCHASE_STATUS = {
  filling: 1,
  filled: 2,
  hit: 3,
  base: 4,
  unfilled: 5,
  cancelled: 6,
  unpaid: 7,
  failed: 8,
} as const

/** `pay_type` of breaks and draws. */
export const PAID_WITH = { money: 1, points: 2 } as const

/** `draw_type`: a chicken box draws each round as soon as it is sold out, or live. */
export const DRAW_TYPE = { atOnce: 1, live: 2 } as const
/** `schedule_status` of a round; a live one is on sale until its result is entered. */
export const ROUND_STATUS = { coming: 1, onSale: 2, drawn: 3 } as const
/** `group_status`: a group's rounds, then its final draw. */
export const GROUP_STATUS = { selling: 2, joining: 4, opened: 5, waiting: 6 } as const
/** `award_product_id` where no product was won. */
export const AWARD = { nothing: -1, ticket: -2 } as const

/** `opt_type` of keys that are given away. */
export const KEY_GIFT = { cardKeys: 1, tickets: 2, luckyBoxes: 3 } as const

/** `status` of one merchant's order in the mall. */
export const ORDER_STATE = {
  unsent: 0,
  sent: 1,
  received: 2,
  done: 3,
  /** Group buying that others still have to join. */
  joining: 9,
  /** The final payment of a presale: due, or missed. */
  restDue: 10,
  restMissed: 11,
  revoking: 31,
  refunded: -1,
  revoked: -2,
}
/** `pay_type` of such an order, as far as the app tells them apart. */
export const ORDER_PAID_BY = { balance: 0, pickup: 7 } as const
/** `presell_type`. */
export const PRESELL_TYPE = { whole: 1, deposit: 2 } as const

/** `type` of a coupon: what it pays for. */
export const COUPON_TYPE = { families: 0, goods: 1, shop: 2, platform: 3 } as const

/** `product_status` of what is offered for trading; any other was taken down too. */
export const LISTING_STATUS = { review: 0, refused: 1, published: 2, down: 3 } as const

/** `msn_type` of a message between a buyer and a shop. */
export const MESSAGE_TYPE = {
  text: 1,
  emoji: 2,
  picture: 3,
  goods: 4,
  order: 5,
  refund: 6,
  presale: 7,
  groupBuying: 8,
} as const

/** What people follow, keep and like. */
export const RELATION = {
  goods: { type: 1, relation_type: 0 },
  merchant: { type: 10, relation_type: 2 },
  draw: { type: 13, relation_type: 0 },
  video: { type: 14, relation_type: 1 },
  article: { type: 15, relation_type: 1 },
} as const

/** Articles of the operator that the app itself opens. */
export const ARTICLE = {
  drawRules: 1551,
  teamRules: 1552,
  payment: 1580,
  chickenRules: 1581,
  notary: 1583,
  opening: 1584,
  bookRules: 1586,
  risks: 1587,
  qualification: 1588,
  invitation: 1590,
} as const

/** Statuses with which the server refuses a purchase or a pick-up, and for which there is a way on. */
export const REFUSED = {
  realName: 450,
  mustFollow: 460,
  /** This one can't be picked up, the others can. */
  notPickable: 610,
  maintenance: 700,
  /** The chosen boxes were taken; any others may do. */
  boxesTaken: 230726,
  /** Others were quicker. */
  soldOut: 230803,
  unpaidOrder: 230823,
} as const
