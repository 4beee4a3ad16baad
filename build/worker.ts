import { createHash } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import type { Plugin, Rolldown } from 'vite'
import { root, withImports } from './bundle.ts'

/** The app with its five tabs, and what may lie over any page. */
const FRAME = [
  'main.ts',
  'pages/home/Home.vue',
  'pages/home/shops/CardShops.vue',
  'pages/live/LiveTab.vue',
  'pages/club/home/CollectCards.vue',
  'pages/account/Me.vue',
  'shell/PaymentHost.vue',
  'shell/PlatformPopup.vue',
  'shell/UpdateDialog.vue',
]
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
      const frame = FRAME.map((module) => {
        const chunk = chunks.find(({ moduleIds }) => moduleIds.includes(`${root}src/${module}`))
        return chunk ?? this.error(`${module} is not in the build`)
      })
      const code = [...new Set(frame.flatMap((chunk) => withImports(chunk, bundle)))]
      const styles = new Set(code.flatMap(({ viteMetadata }) => [...(viteMetadata?.importedCss ?? [])]))
      const pictures = readdirSync(`${root}public/${PICTURES}`, { recursive: true, encoding: 'utf8' })
        .filter((name) => name.includes('.'))
        .map((name) => PICTURES + name)

      const self = bundle['worker.js'] as Rolldown.OutputChunk
      const hash = createHash('sha256').update((bundle['index.html'] as Rolldown.OutputAsset).source)
      hash.update(self.code) // or a mended worker would go on with what the former one has kept
      for (const picture of pictures) hash.update(readFileSync(`${root}public/${picture}`))
      const files = [...code.map(({ fileName }) => fileName), ...styles, ...pictures].map((name) => `/${name}`)
      self.code = self.code
        .replaceAll('__BUILD__', JSON.stringify(hash.digest('hex').slice(0, 16)))
        .replace('__FRAME__', JSON.stringify(files))
    },
  },
}
