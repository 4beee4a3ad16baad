// @vitest-environment node
import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, normalize } from 'node:path'
import { expect, test } from 'vitest'
import { parse } from 'vue/compiler-sfc'

/** The floors of the house, from top to bottom: a file imports from its own floor or from those below. */
const FLOORS = [
  ['main.ts', 'App.vue', 'routes.ts'],
  ['shell'],
  ['pages'],
  ['components'],
  ['composables'],
  ['services'],
  ['api', 'store'],
  ['utils', 'config'],
  ['platform'],
]
/**
 * The first path segment decides the floor: 'pages/club/games.ts' gives 2, 'main.ts' gives 0. A
 * name that stands on no floor gives -1, which is less than any index, so importing it from a
 * listed floor fails the first test until the name is added above.
 */
const floorOf = (file: string) => FLOORS.findIndex((names) => names.includes(file.split('/')[0]!))

const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((file) => /\.(ts|vue)$/.test(file))

/** What a file imports at once; pages that load later don't count, nor do types, which leave no trace in the app. */
function importsOf(file: string): string[] {
  const text = readFileSync(join('src', file), 'utf8')
  // The part before "from" may run over several lines but never over a quote, so long import lists
  // are found while a bare import './x.css' is not.
  const named = [...text.matchAll(/^(?:import|export)(?! type)[^'"]*?from ['"]([^'"]+)['"]/gm)].map(([, from]) => from!)
  // Packages drop out here, as only '@/' and relative paths are kept. A path is then matched with
  // a real file, as it stands, with .ts, or as a folder's index.ts. What matches none, such as a
  // style sheet, keeps its path.
  return named
    .filter((from) => /^(?:@\/|\.)/.test(from))
    .map((from) => (from.startsWith('@/') ? from.slice(2) : normalize(join(dirname(file), from))))
    .map(
      (from) => files.find((other) => other === from || other === `${from}.ts` || other === `${from}/index.ts`) ?? from,
    )
}
const imports = new Map(files.map((file) => [file, importsOf(file)]))

test('imports never run upwards', () => {
  const upwards = files.flatMap((file) =>
    imports
      .get(file)!
      .filter((other) => floorOf(other) < floorOf(file))
      .map((other) => `${file} → ${other}`),
  )
  expect(upwards).toEqual([])
})

test('an area never imports another one', () => {
  // Undefined outside pages, so imports to or from shared code don't count.
  const area = (file: string) => file.match(/^pages\/([^/]+)/)?.[1]
  const across = files.flatMap((file) =>
    imports
      .get(file)!
      .filter((other) => area(other) && area(file) && area(other) !== area(file))
      .map((other) => `${file} → ${other}`),
  )
  expect(across).toEqual([])
})

test('imports never go round in a circle', () => {
  // Files whose imports have been walked to the end; without it, shared modules would be walked
  // again along every road to them.
  const done = new Set<string>()
  const circles: string[] = []
  const walk = (file: string, road: string[]) => {
    const start = road.indexOf(file)
    // The road is cut where the file first stood on it: a, b, c and then b again gives "b → c →
    // b", without the lead-in.
    if (start >= 0) return void circles.push([...road.slice(start), file].join(' → '))
    if (done.has(file)) return
    for (const other of imports.get(file) ?? []) walk(other, [...road, file])
    done.add(file)
  }
  for (const file of files) walk(file, [])
  expect(circles).toEqual([])
})

test('server HTML is shown in one component only', () => {
  const places = files.filter((file) => /\bv-html=|innerHTML/.test(readFileSync(join('src', file), 'utf8')))
  expect(places).toEqual(['components/RichText.vue'])
})

test('the styles of a component reach no other one', () => {
  // Finds a style tag without scoped at the start of a line, or a plain import of a style sheet by
  // '.' or '@'.
  const isGlobal = /^<style(?![^>]*\bscoped\b)|^import '[.@].*\.css'/m
  const places = files.filter((file) => isGlobal.test(readFileSync(join('src', file), 'utf8')))
  expect(places).toEqual(['main.ts'])
})

test('a component that another one styles has one root: a style reaches no further', () => {
  const ELEMENT = 1
  // Branches with v-else or v-else-if are skipped, because only one of a chain is ever rendered;
  // text and comments are no elements either.
  const rootsOf = (file: string) =>
    parse(readFileSync(join('src', file), 'utf8')).descriptor.template!.ast!.children.filter(
      (node) => node.type === ELEMENT && !node.props.some(({ name }) => name.startsWith('else')),
    )
  const styledBy = (file: string) => {
    const text = readFileSync(join('src', file), 'utf8')
    return imports.get(file)!.filter((other) => {
      const name = other.match(/(\w+)\.vue$/)?.[1]
      // RichText becomes rich-text. The file counts as styling it when a selector ends in
      // .rich-text, perhaps with a state like :hover, or when the tag is given a class.
      const className = name?.replace(/\B[A-Z]/g, '-$&').toLowerCase()
      return name && new RegExp(`\\.${className}(?:[.:][^\\s,{]+)?(?:,|\\s*\\{)|<${name}\\s[^>]*\\bclass=`).test(text)
    })
  }
  const lost = files.flatMap((file) =>
    styledBy(file)
      .filter((other) => rootsOf(other).length > 1)
      .map((other) => `${file} → ${other}`),
  )
  expect(lost).toEqual([])
})
