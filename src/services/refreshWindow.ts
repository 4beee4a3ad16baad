import { getStorage, setStorage } from '@/platform/storage'

const KEY = 'RefreshWindow'

/** What other pages tell the list of orders: whether it must load again when it shows. */
export const refreshWindow = {
  keep: () => setStorage(KEY, 1),
  reload: () => setStorage(KEY, 0),
  /** Whether the rows may stay, once. */
  take(): boolean {
    const stays = getStorage(KEY) === 1
    if (stays) setStorage(KEY, undefined)
    return stays
  },
}
