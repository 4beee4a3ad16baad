/** What a coupon is good for, by its `type`. */
export const COUPON_KINDS: Record<string, string> = { 0: '指定类型', 1: '指定商品', 2: '全店可用', 3: '全平台通用' }

/** The home category with the products that a coupon's range (`use_product_range`) names; card-key breaks for all others. */
export const converHomeBarIndex = (range: number | string): number =>
  ({ 1: 5, 2: 6, 3: 6, 6: 1, 61: 3, 7: 2 })[Number(range)] ?? 1

/** The kinds of products that a coupon's range names, as the user chooses among them. Others can't be opened by name. */
const TEAM = '小车队'
const FAMILIES: Record<string, [text: string, value: string][]> = {
  1: [['一番赏', '1']],
  2: [[TEAM, '2']],
  3: [[TEAM, '3']],
  6: [
    ['搓卡密-球星卡', '6'],
    ['搓卡密-原盒', '61'],
    ['搓卡密-宝可梦', '62'],
  ],
  7: [['福盒', '7']],
}

/** Both codes of team breaks lead to one place: the first stands for both. */
export function familiesOf(range: string[]): { text: string; value: string }[] {
  const all = range.flatMap((code) => FAMILIES[code.trim()] ?? [])
  return all
    .filter(([text], at) => all.findIndex(([other]) => other === text) === at)
    .map(([text, value]) => ({ text, value }))
}
