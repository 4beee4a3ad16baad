/*
 * Builds the markup of a player's bust without an svg element around it, so callers can move and
 * scale it inside their own drawings. Skin, hair, beard and headband come from the given chance,
 * shirt and trimmings from the colours passed in. The shapes are stacked from back to front:
 * shoulders, shirt, neck and ears, face, hair, features, headband.
 */
import type { Chance } from './svg.ts'

/**
 * Pairs of the lit skin and its shade, which colours neck, ears and one half of the face.
 */
const SKINS = [
  ['#f3cfae', '#dba67c'],
  ['#e2b088', '#c48a5f'],
  ['#c58d62', '#a06a42'],
  ['#97633f', '#754728'],
  ['#6d4630', '#4e2f1e'],
] as const
const HAIRS = ['#17120f', '#2a1b12', '#4a2e19', '#7b4f27', '#c9a066'] as const

const STYLES = [
  'M67 72Q60 26 101 25Q141 26 133 72Q130 52 118 47Q98 40 82 48Q71 53 67 72Z',
  'M69 66L66 27Q100 8 134 27L131 66Q126 46 100 45Q74 46 69 66Z',
  'M66 92Q52 22 100 23Q148 22 134 92Q136 62 122 48Q104 58 80 50Q68 60 66 92Z',
  'M68 70Q58 42 74 32Q84 17 100 23Q118 15 127 31Q142 42 132 70Q129 53 119 50Q110 43 100 48Q88 43 81 50Q71 54 68 70Z',
  'M69 62Q70 31 100 30Q130 31 131 62Q122 42 100 41Q78 42 69 62Z',
] as const

/** A player from the chest up in a box of 200 by 200, his shirt in the team's colours. */
export function portrait({ pick, number }: Chance, main: string, accent: string, shirt = ''): string {
  // Each of these five draws takes the next number of the same sequence. Adding, dropping or
  // swapping one changes the faces that names already have.
  const [skin, shade] = pick(SKINS)
  const hair = pick(HAIRS)
  const style = pick(STYLES)
  // A draw of 0.2 gives a beard, one of 0.35 does not. The beard joins the path of the hair and so
  // shares its colour; the mouth then turns skin-coloured to stand out on it.
  const beard = number() < 0.35
  const band = number() < 0.3
  return `
<path d="M4 204C8 160 38 146 72 137H128C162 146 192 160 196 204Z" fill="${shade}"/>
<path d="M34 204L44 147Q58 140 74 136Q100 172 126 136Q142 140 156 147L166 204Z" fill="${main}"/>
<path d="M74 136Q100 172 126 136M44 147L34 204M156 147L166 204" fill="none" stroke="${accent}" stroke-width="5"/>
${shirt && `<text x="100" y="199" font-size="34" font-weight="700" text-anchor="middle" fill="${accent}">${shirt}</text>`}
<path d="M83 98V134Q100 156 117 134V98ZM63 76a6 10 0 1 0 12 0a6 10 0 1 0 -12 0M125 76a6 10 0 1 0 12 0a6 10 0 1 0 -12 0" fill="${shade}"/>
<path d="M70 64Q70 32 100 32Q130 32 130 64Q130 96 116 109Q100 121 84 109Q70 96 70 64Z" fill="${skin}"/>
<path d="M100 32Q130 32 130 64Q130 96 116 109Q108 115 100 116Q112 84 100 32Z" fill="${shade}" fill-opacity=".45"/>
<path d="${style}${beard ? 'M70 74Q72 112 100 121Q128 112 130 74Q126 95 112 96Q100 90 88 96Q74 95 70 74Z' : ''}" fill="${hair}"/>
<path d="M80 69Q86 65 92 69M108 69Q114 65 120 69M86.500 77v.1M113.500 77v.1M100 78L97 90H103" fill="none" stroke="#2a1b14" stroke-width="3.600" stroke-linecap="round" stroke-linejoin="round"/>
<path d="M91 101Q100 106 109 101" fill="none" stroke="${beard ? skin : '#7a3b2c'}" stroke-width="2.800" stroke-linecap="round"/>
${band ? `<path d="M68 62Q100 48 132 62V53Q100 38 68 53Z" fill="${accent}"/>` : ''}`
}
