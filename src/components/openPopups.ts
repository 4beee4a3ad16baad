import type { Page } from '@/platform/pages'

interface OpenPopup {
  page?: Page
}

/** Open popups, the newest last: it lies above the others, and the phone's back closes it first. */
const popups: OpenPopup[] = []

export const openPopups = {
  /** Gives its level. */
  add: (popup: OpenPopup): number => popups.push(popup),
  remove(popup: OpenPopup): void {
    const place = popups.indexOf(popup)
    if (place >= 0) popups.splice(place, 1)
  },
  isTop: (popup: OpenPopup): boolean => popups.findLast(({ page }) => page === popup.page) === popup,
}
