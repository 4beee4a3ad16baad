import { chanceOf } from './svg.ts'

const SIZE = 25
const inCorner = (x: number, y: number) => (x < 8 && y < 8) || (x > SIZE - 9 && y < 8) || (x < 8 && y > SIZE - 9)
const corner = (x: number, y: number) => `M${x} ${y}h7v7h-7zm1 1v5h5v-5zm1 1h3v3h-3z`

/** Looks like a QR code; nothing can scan it, so that the app always shows its digits or its name beside it. */
export function code(name: string): string {
  const { number: random } = chanceOf(name)
  const dots = Array.from({ length: SIZE * SIZE }, (_, at) => [at % SIZE, Math.floor(at / SIZE)] as const)
    .filter(([x, y]) => !inCorner(x, y) && random() < 0.48)
    .map(([x, y]) => `M${x} ${y}h1v1h-1z`)
  const corners = [corner(0, 0), corner(SIZE - 7, 0), corner(0, SIZE - 7)]
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-2 -2 ${SIZE + 4} ${SIZE + 4}" shape-rendering="crispEdges"><path d="M-2-2h${SIZE + 4}v${SIZE + 4}h-${SIZE + 4}z" fill="#fff"/><path fill="#151316" fill-rule="evenodd" d="${[...corners, ...dots].join('')}"/></svg>`
}
