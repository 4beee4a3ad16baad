/** What a coupon is good for, by its `type`. */
export const COUPON_KINDS: Record<string, string> = { 0: '指定类型', 1: '指定商品', 2: '全店可用', 3: '全平台通用' }

/** The home category with the products that a coupon's range (`use_product_range`) names; card-key breaks for all others. */
export const converHomeBarIndex = (range: number | string): number =>
  ({ 1: 5, 2: 6, 3: 6, 6: 1, 61: 3, 7: 2 })[Number(range)] ?? 1
