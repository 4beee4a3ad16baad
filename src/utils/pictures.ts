/** The picture host makes a thumbnail of `width` x `height` px; pictures from elsewhere ignore the suffix. */
export function thumb(address: string, width: number, height = width): string {
  if (!address || address.startsWith('data:') || address.startsWith('blob:')) return address
  return `${address}?imageMogr2/auto-orient/thumbnail/${width}x${height}`
}
