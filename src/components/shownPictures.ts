/** Addresses that have been on the screen: the browser has them at hand, so they don't fade in a second time. */
export const shownBefore = new Set<string>()
