/**
 * Functions that the app calls and the oldest promised phones lack (iOS 15.4, web views from version 92): the build lowers
 * syntax alone. It must run before everything else.
 */
function add(owner: object, methods: Record<string, (...args: never[]) => unknown>) {
  for (const [name, value] of Object.entries(methods)) {
    if (!(name in owner)) Object.defineProperty(owner, name, { value, configurable: true, writable: true })
  }
}

add(Object, {
  // biome-ignore lint/suspicious/noPrototypeBuiltins: it stands in for the newer way
  hasOwn: (owner: object, key: PropertyKey) => Object.prototype.hasOwnProperty.call(owner, key),
})
add(Array.prototype, {
  findLast(this: unknown[], isWanted: (item: unknown, index: number) => boolean) {
    return this[this.findLastIndex(isWanted)]
  },
  findLastIndex(this: unknown[], isWanted: (item: unknown, index: number) => boolean) {
    let index = this.length - 1
    while (index >= 0 && !isWanted(this[index], index)) index--
    return index
  },
})
add(CanvasRenderingContext2D.prototype, {
  roundRect(this: CanvasRenderingContext2D, x: number, y: number, width: number, height: number, radius: number) {
    const [right, bottom] = [x + width, y + height]
    this.moveTo(x + radius, y)
    this.arcTo(right, y, right, bottom, radius)
    this.arcTo(right, bottom, x, bottom, radius)
    this.arcTo(x, bottom, x, y, radius)
    this.arcTo(x, y, right, y, radius)
    this.closePath()
  },
})
