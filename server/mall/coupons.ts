import { offerCoupons } from '../core/coupons.ts'
import { OFFICIAL_SHOP, SHOP_IDS } from '../core/merchants.ts'
import type { World } from '../core/world.ts'
import { mallGoods } from './goods.ts'

/** All that a shop sells in the mall for money. */
const goodsOfShop = (world: World, mer_id: number) => ({
  type: 1 as const,
  products: mallGoods(world)
    .filter((goods) => goods.mer_id === mer_id && !goods.pieces && !goods.deposit)
    .map(({ product_id }) => product_id),
  mer_id,
  isGift: true as const,
})

/** The mall's checkout takes coupons for listed goods, of the shop that sells them. */
offerCoupons((world) => [
  { title: '商城通用券', price: 1000, threshold: 5000, ...goodsOfShop(world, OFFICIAL_SHOP) },
  { title: '收藏册专享', price: 1500, threshold: 0, type: 1, products: [8003], mer_id: OFFICIAL_SHOP, isGift: true },
  { title: '极昼现货券', price: 2000, threshold: 19900, ...goodsOfShop(world, SHOP_IDS[1]!) },
])
