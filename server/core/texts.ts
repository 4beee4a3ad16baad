/** Switches that the server writes as booleans too. */
const SWITCHES = ['is_relation', 'is_collect', 'is_trader', 'is_open', 'schedule_is_cancel']

/** Numbers as texts and empty lists as null, wherever they stand. */
export function asTexts(value: unknown): unknown {
  if (typeof value === 'number') return String(value)
  if (Array.isArray(value)) return value.length ? value.map(asTexts) : null
  if (typeof value !== 'object' || value === null) return value
  const entries = Object.entries(value).map(([key, one]) => {
    const isSwitch = typeof one === 'boolean' && SWITCHES.includes(key)
    return [key, isSwitch ? String(Number(one)) : asTexts(one)]
  })
  return Object.fromEntries(entries)
}
