/** What a coupon is good for, by its `type`. */
export const COUPON_KINDS: Record<string, string> = { 0: '指定类型', 1: '指定商品', 2: '全店可用', 3: '全平台通用' }
