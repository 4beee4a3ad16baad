import { offerCoupons } from '../core/coupons.ts'
import { OFFICIAL_SHOP, SHOP_IDS } from '../core/merchants.ts'

/** The mall's checkout takes coupons for a kind of goods and for listed goods, of the shop that sells them. */
const MALL = '5'

offerCoupons(() => [
  { title: '商城通用券', price: 1000, threshold: 5000, type: 0, range: MALL, mer_id: OFFICIAL_SHOP, isGift: true },
  { title: '收藏册专享', price: 1500, threshold: 0, type: 1, products: [8003], mer_id: OFFICIAL_SHOP, isGift: true },
  { title: '极昼现货券', price: 2000, threshold: 19900, type: 0, range: MALL, mer_id: SHOP_IDS[1]!, isGift: true },
])
