import { createHash } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import type { Plugin, Rolldown } from 'vite'
import { root, withImports } from './bundle.ts'

/** The five tabs, without which the app is of little use. */
const TABS = ['home/Home', 'home/shops/CardShops', 'live/LiveTab', 'club/home/CollectCards', 'account/Me']
const PICTURES = 'static/images/'

/** Builds the worker that keeps the app on the phone, and tells it which files those are. */
export const worker: Plugin = {
  name: 'worker',
  apply: 'build',
  buildStart() {
    this.emitFile({ type: 'chunk', id: `${root}src/worker.ts`, fileName: 'worker.js' })
  },
  generateBundle: {
    order: 'post', // once the page is written
    handler(_, bundle) {
      const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
      const chunkOf = (module: string) => {
        const chunk = chunks.find(({ moduleIds }) => moduleIds.includes(root + module))
        return chunk ?? this.error(`${module} is not in the build`)
      }
      const frame = ['src/main.ts', ...TABS.map((tab) => `src/pages/${tab}.vue`)].map(chunkOf)
      const code = [...new Set(frame.flatMap((chunk) => withImports(chunk, bundle)))]
      const styles = new Set(code.flatMap(({ viteMetadata }) => [...(viteMetadata?.importedCss ?? [])]))
      const pictures = readdirSync(`${root}public/${PICTURES}`, { recursive: true, encoding: 'utf8' })
        .filter((name) => name.includes('.'))
        .map((name) => PICTURES + name)

      const hash = createHash('sha256').update((bundle['index.html'] as Rolldown.OutputAsset).source)
      for (const picture of pictures) hash.update(readFileSync(`${root}public/${picture}`))
      const files = [...code.map(({ fileName }) => fileName), ...styles, ...pictures].map((name) => `/${name}`)
      const self = bundle['worker.js'] as Rolldown.OutputChunk
      self.code = self.code
        .replaceAll('__BUILD__', JSON.stringify(hash.digest('hex').slice(0, 16)))
        .replace('__FRAME__', JSON.stringify(files))
    },
  },
}
