/** What bounds a count: the shares left of it, and what all counts together may reach. */
export interface Bounds {
  max: number
  /** The sum of all counts, this one included. */
  selected: number
  /** Undefined where no limit binds. */
  limit?: number
  /** Free shares of an invite reward, in a free purchase. */
  reward?: number
}

/** The count after an edit, and what to tell the buyer when it isn't what was asked for. */
export interface Edit {
  count: number
  refusal?: string
}

/** What a tap or a typed number does to a count. */
export type Change = (count: number, bounds: Bounds) => Edit

const LIMITED = '已达到限购上限'
const REWARDED = '可使用奖励数不足'
const SOLD_OUT = '已售罄'
const overStock = (max: number) => `不可超过剩余库存数${max}`

export const minus = (count: number): Edit => ({ count: Math.max(1, count - 1) })

export function plus(count: number, { max, selected, limit, reward }: Bounds): Edit {
  if (max < 1) return { count, refusal: SOLD_OUT }
  if (count >= max) return { count, refusal: '已经是最大数量了' }
  if (limit !== undefined && selected + 1 > limit) return { count, refusal: LIMITED }
  if (reward !== undefined && selected + 1 > reward) return { count, refusal: REWARDED }
  return { count: count + 1 }
}

/** As many as there may be. */
export function most(count: number, { max, selected, limit, reward }: Bounds): Edit {
  if (max < 1) return { count, refusal: SOLD_OUT }
  const others = selected - count
  const target = Math.min(max, (limit ?? Infinity) - others, (reward ?? Infinity) - others)
  const refusal = limit !== undefined && max + others > limit ? LIMITED : undefined
  return target < 1 ? { count, refusal: refusal ?? REWARDED } : { count: target, refusal }
}

export function typed(text: string, count: number, { max, selected, limit, reward }: Bounds): Edit {
  const value = Number(text) || 0
  if (value < 1) return { count, refusal: '请输入大于0的数量' }
  if (!Number.isInteger(value)) return { count, refusal: '请输入整数' }
  if (max < 1) return { count, refusal: SOLD_OUT }
  const others = selected - count
  for (const [cap, refusal] of [
    [limit, LIMITED],
    [reward, REWARDED],
  ] as const) {
    if (cap === undefined || others + value <= cap) continue
    const allowed = cap - others
    if (allowed < 1) return { count, refusal }
    return allowed > max ? { count: max, refusal: overStock(max) } : { count: allowed, refusal }
  }
  return value > max ? { count: max, refusal: overStock(max) } : { count: value }
}
