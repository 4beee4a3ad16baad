// @vitest-environment node
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { answered } from '../../server/core/endpoints.ts'
import '../../server/app.ts'

/**
 * Compares the API calls that screens import with the endpoints that the local server has
 * registered, and lists those without an answer together with the file that needs them. Importing
 * the server's app fills the registry, so it has to be loaded before `answered()` is asked.
 */
interface Call {
  method: string
  path: string
}
type Exported = Partial<Call> & { cardKey?: Call; luckyBox?: Call }

/**
 * Loaded eagerly, as the exported functions themselves carry the method and path.
 */
const modules = import.meta.glob<Record<string, Exported>>('../../src/api/*.ts', { eager: true })
const screens = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter(
  (file) => /\.(ts|vue)$/.test(file) && !/^(api|pages\/dev)\//.test(file),
)

/** Functions around a call have no path of their own; the call beneath them is found where it is declared. */
const callsOf = ({ cardKey, luckyBox, method, path }: Exported): Call[] =>
  cardKey?.path && luckyBox ? [cardKey, luckyBox] : method && path ? [{ method, path }] : []

test('the local server answers every call that a screen makes', () => {
  const known = new Set(answered().map(({ method, path }) => `${method} ${path}`))
  const missing = screens.flatMap((file) => {
    const text = readFileSync(`src/${file}`, 'utf8')
    // Matches imports over several lines too, but not `import type`. For "a as b" the exported
    // name a is looked up, and exports without a path count as no call.
    return [...text.matchAll(/^import \{([^}]*)\} from '@\/api\/(\w+)'/gm)].flatMap(([, names, module]) =>
      names!
        .split(',')
        .map((name) => name.trim().split(' as ')[0]!)
        .flatMap((name) => callsOf(modules[`../../src/api/${module}.ts`]![name] ?? {}))
        .map(({ method, path }) => `${method} ${path}`)
        .filter((call) => !known.has(call))
        .map((call) => `${call} (${file})`),
    )
  })
  expect(missing).toEqual([])
})
