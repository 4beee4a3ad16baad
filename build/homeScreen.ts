import { deflateSync } from 'node:zlib'
import type { Plugin } from 'vite'

const NIGHT = '#151316'
const ICONS = [192, 512]
const APPLE_ICON = 180
const icon = (size: number) => `icons/${size}.png`

const manifest = {
  id: '/',
  name: 'Lumivex',
  short_name: 'Lumivex',
  lang: 'zh-CN',
  start_url: '/',
  scope: '/',
  display: 'standalone',
  orientation: 'portrait',
  background_color: NIGHT,
  theme_color: NIGHT,
  icons: ICONS.flatMap((size) =>
    ['any', 'maskable'].map((purpose) => ({
      src: `/${icon(size)}`,
      sizes: `${size}x${size}`,
      type: 'image/png',
      purpose,
    })),
  ),
}

const HEAD = [
  { tag: 'link', attrs: { rel: 'manifest', href: '/manifest.webmanifest' } },
  // What iPhones want to know besides; their status bar then lies over the app's own ground.
  { tag: 'link', attrs: { rel: 'apple-touch-icon', href: `/${icon(APPLE_ICON)}` } },
  { tag: 'meta', attrs: { name: 'apple-mobile-web-app-capable', content: 'yes' } },
  { tag: 'meta', attrs: { name: 'apple-mobile-web-app-status-bar-style', content: 'black-translucent' } },
]

/** Lets phones put the app on their home screen, where it starts without a browser's bars. */
export const homeScreen: Plugin = {
  name: 'home-screen',
  apply: 'build',
  transformIndexHtml: (_, { path }) =>
    path === '/index.html' ? HEAD.map((tag) => ({ ...tag, injectTo: 'head' as const })) : [],
  generateBundle() {
    this.emitFile({ type: 'asset', fileName: 'manifest.webmanifest', source: JSON.stringify(manifest) })
    for (const size of [APPLE_ICON, ...ICONS]) {
      this.emitFile({ type: 'asset', fileName: icon(size), source: png(size, pointOf) })
    }
  },
}

// --- The icon: two cards, the front one with a star. Phones cut its corners, so the cards keep to the middle -----------

type Point = [x: number, y: number]
type Colour = [red: number, green: number, blue: number]

const DARK: Colour = [21, 19, 22]
const TEAL: Colour = [23, 225, 209]
const WHITE: Colour = [255, 255, 255]

/** How far the point lies outside a card, in parts of the icon's width; negative inside. */
function card([x, y]: Point, [middleX, middleY]: Point, turn = 0): number {
  const [dx, dy] = [x - middleX, y - middleY]
  const across = Math.abs(dx * Math.cos(turn) + dy * Math.sin(turn)) - 0.12
  const along = Math.abs(dy * Math.cos(turn) - dx * Math.sin(turn)) - 0.19
  return Math.hypot(Math.max(across, 0), Math.max(along, 0)) + Math.min(Math.max(across, along), 0) - 0.05
}

/** The same for a star with five points: one half of one point stands for all. */
function star([x, y]: Point, [middleX, middleY]: Point): number {
  const tenth = Math.PI / 5
  const angle = Math.atan2(x - middleX, middleY - y)
  const folded = Math.abs(((((angle + tenth) % (2 * tenth)) + 2 * tenth) % (2 * tenth)) - tenth)
  const radius = Math.hypot(x - middleX, y - middleY)
  const [tip, dent] = [0.12, 0.055]
  const [edgeX, edgeY] = [dent * Math.cos(tenth) - tip, dent * Math.sin(tenth)]
  const [fromX, fromY] = [radius * Math.cos(folded) - tip, radius * Math.sin(folded)]
  return (fromY * -edgeX + fromX * edgeY) / Math.hypot(edgeX, edgeY)
}

/** The colour of a point; `size` tells how soft an edge is. */
function pointOf(point: Point, size: number): Colour {
  const lay = (ground: Colour, colour: Colour, distance: number, strength = 1): Colour => {
    const part = strength * Math.min(1, Math.max(0, 0.5 - distance * size))
    return ground.map((value, index) => value + (colour[index]! - value) * part) as Colour
  }
  const behind = lay(DARK, WHITE, card(point, [0.43, 0.49], -0.17), 0.3)
  const front = lay(behind, TEAL, card(point, [0.56, 0.51]))
  return lay(front, DARK, star(point, [0.56, 0.51]))
}

function png(size: number, colourOf: (point: Point, size: number) => Colour): Buffer {
  const rows = Buffer.alloc(size * (1 + size * 3)) // each row begins with its filter: none
  for (let y = 0; y < size; y++) {
    for (let x = 0; x < size; x++) {
      rows.set(colourOf([(x + 0.5) / size, (y + 0.5) / size], size).map(Math.round), y * (1 + size * 3) + 1 + x * 3)
    }
  }
  const head = Buffer.from([0, 0, 0, 0, 0, 0, 0, 0, 8, 2, 0, 0, 0]) // 8 bits each for red, green and blue
  head.writeUInt32BE(size, 0)
  head.writeUInt32BE(size, 4)
  const mark = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])
  return Buffer.concat([mark, part('IHDR', head), part('IDAT', deflateSync(rows)), part('IEND', Buffer.alloc(0))])
}

function part(name: string, data: Buffer): Buffer {
  const named = Buffer.concat([Buffer.from(name), data])
  const ends = Buffer.alloc(8)
  ends.writeUInt32BE(data.length, 0)
  ends.writeUInt32BE(checksum(named), 4)
  return Buffer.concat([ends.subarray(0, 4), named, ends.subarray(4)])
}

function checksum(data: Buffer): number {
  let sum = 0xffffffff
  for (const byte of data) {
    sum ^= byte
    for (let bit = 0; bit < 8; bit++) sum = (sum >>> 1) ^ (sum & 1 ? 0xedb88320 : 0)
  }
  return (sum ^ 0xffffffff) >>> 0
}
