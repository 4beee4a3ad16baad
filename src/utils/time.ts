export const MINUTE = 60_000 // ms

/** For the step that follows: `await pause(500)`. */
export const pause = (ms: number): Promise<void> => new Promise((done) => setTimeout(done, ms))

export const two = (value: number): string => String(value).padStart(2, '0')

/** A countdown's text, "01:05:09"; from a day on the hours go on counting. */
export const changeTime = (seconds: number): string =>
  [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60].map(two).join(':')

/** A video's clock, "5:09", with hours only where there are any. */
export function secondToHMS(seconds: number): string {
  const [hours, minutes, rest] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, Math.floor(seconds) % 60]
  return hours ? `${hours}:${two(minutes)}:${two(rest)}` : `${minutes}:${two(rest)}`
}

/** "2026-01-31 08:00:00" as Unix seconds; phones disagree on the form with dashes, so it's read piece by piece. */
export function datetime_to_unix(text: string): number {
  const [year = 0, month = 1, day = 1, hour = 0, minute = 0, second = 0] = text.split(/\D+/).map(Number)
  return Math.floor(new Date(year, month - 1, day, hour, minute, second).getTime() / 1000)
}

/** Whether a moment, as the server writes it, lies in today. */
export const isToday = (text: string): boolean =>
  new Date(datetime_to_unix(text) * 1000).toDateString() === new Date().toDateString()
