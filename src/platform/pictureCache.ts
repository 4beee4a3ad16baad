/**
 * Where the phone's own copies of pictures lie. It is there for a native shell, which would put its files behind these
 * functions. A browser keeps what it loads by itself: each copy is the address, and the records last as long as the app runs.
 */
const records = new Map<string, string>()

export const pictureCache = {
  /** The copy to show, once there is one. */
  find: (address: string): string | undefined => records.get(address),
  async fetch(address: string, _folder: string): Promise<string> {
    records.set(address, address)
    return address
  },
  remove: (address: string): void => void records.delete(address),
  clear: (): void => records.clear(),
  /** Bytes that the copies take up beside the browser's own store. */
  size: async (): Promise<number> => 0,
}
