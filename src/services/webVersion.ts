import { getStorage, setStorage } from '@/platform/storage'
import { clearWebCache } from '@/platform/webview'

const VERSION = 'manage_h5_version'

/** The operator's web pages name their version: when it is another than the last one, old parts of them must go. */
export function takeWebVersion(version: string): void {
  if (getStorage(VERSION) === version) return
  setStorage(VERSION, version)
  try {
    clearWebCache()
  } catch {}
}
