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

export interface Family {
  text: string
  value: string
}

/** Both codes of team breaks lead to one place: the first stands for both. */
export function familiesOf(range = ''): Family[] {
  const all = range.split(',').flatMap((code) => FAMILIES[code.trim()] ?? [])
  return all
    .filter(([text], at) => all.findIndex(([other]) => other === text) === at)
    .map(([text, value]) => ({ text, value }))
}
