/** How the star values of a training are spread over the players: pairs of its gain and its critical part. */
export function scoresOf(players: number, point: number, critical: number): [string, string][] {
  const parts = split(critical, players)
  return parts.map((part) => [(point / players).toFixed(3), part.toFixed(3)])
}

/**
 * Parts that differ by a hair and add up to the total, in thousandths. Of small totals the rounded parts can be more than
 * the whole; then they are cut, and the last one gets what is left.
 */
export function split(total: number, count: number): number[] {
  if (count < 1) return []
  const whole = Math.round(total * 1000)
  const base = whole / count
  const spread = base * Math.min(1, total * 0.001)
  const others = (part: () => number) => Array.from({ length: count - 1 }, part)
  const restOf = (parts: number[]) => whole - parts.reduce((sum, part) => sum + part, 0)
  let parts = others(() => Math.round(base + (Math.random() * 2 - 1) * spread))
  if (restOf(parts) < 0) parts = others(() => Math.floor(base))
  return [...parts, restOf(parts)].map((part) => part / 1000)
}
