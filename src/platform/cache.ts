import { getStorage, removeStorage, setStorage } from './storage'

interface Entry {
  value: string | number | boolean
  /** Unix seconds; without it the entry lives until it is cleared. */
  until?: number
}

const PREFIX = 'cache:'

/** Key-value storage whose entries can run out. Lists and records go in as such and come back as JSON text. */
export const cache = {
  /** Of the entry in the plain storage. */
  nameOf: (key: string): string => PREFIX + key,
  set(key: string, value: unknown, lifetime?: number): void {
    const plain = value !== null && typeof value === 'object' ? JSON.stringify(value) : value
    setStorage(PREFIX + key, { value: plain, until: lifetime ? cache.time() + lifetime : undefined })
  },
  get<T extends Entry['value'] = string>(key: string): T | undefined {
    const entry = getStorage<Entry>(PREFIX + key)
    if (entry?.until !== undefined && entry.until < cache.time()) {
      cache.clear(key)
      return undefined
    }
    return entry?.value as T | undefined
  },
  clear: (key: string): void => removeStorage(PREFIX + key),
  time: (): number => Math.floor(Date.now() / 1000),
}
