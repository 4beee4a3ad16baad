/** As the operator's server writes a moment: Beijing's clock, "2026-01-31 20:15:00". */
export const moment = (time: number) => new Date(time + 8 * 3_600_000).toISOString().slice(0, 19).replace('T', ' ')
