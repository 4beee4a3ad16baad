import { offerCoupons } from '../core/coupons.ts'
import { SHOP_IDS } from '../core/merchants.ts'
import { breaks } from './state.ts'

/** Each shop has a coupon for a few of its breaks. */
const LISTED = 3

offerCoupons((world) =>
  SHOP_IDS.map((mer_id) => ({
    title: '本期好卡券',
    price: 800,
    threshold: 5000,
    type: 1,
    mer_id,
    products: breaks(world)
      .filter((product) => product.mer_id === mer_id)
      .map(({ product_id }) => product_id)
      .slice(0, LISTED),
    perBuyer: 2,
  })),
)
