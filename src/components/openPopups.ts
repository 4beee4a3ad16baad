/** Open popups, the newest last: it lies above the others. */
const popups: object[] = []

export const openPopups = {
  /** Gives its level. */
  add: (popup: object): number => popups.push(popup),
  remove(popup: object): void {
    const place = popups.indexOf(popup)
    if (place >= 0) popups.splice(place, 1)
  },
}
