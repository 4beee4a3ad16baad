import { fileURLToPath } from 'node:url'
import { gzipSync } from 'node:zlib'
import vue from '@vitejs/plugin-vue'
import type { Plugin as PostcssPlugin } from 'postcss'
import type { Plugin, Rolldown } from 'vite'
import { loadEnv } from 'vite'
import { defineConfig } from 'vitest/config'
import { localServer } from './server/plugin.ts'

/** Where the app sends requests, when that isn't its own address. */
const SERVERS = [
  'VITE_SERVER',
  'VITE_TEST_SERVER',
  'VITE_LEGACY_SERVER',
  'VITE_LOG',
  'VITE_TEST_LOG',
  'VITE_FILES',
  'VITE_PARTNER',
]
const FIRST_LOAD_LIMIT = 120 // kB of script, gzipped, until the home tab is usable

/** `32rpx` (1/750 of the app's width) becomes `calc(32 * var(--rpx))`; `--rpx` is set in src/app.css. */
const rpx: PostcssPlugin = {
  postcssPlugin: 'rpx',
  Declaration(declaration) {
    if (declaration.value.includes('rpx')) {
      declaration.value = declaration.value.replace(/(-?\d*\.?\d+)rpx\b/g, 'calc($1 * var(--rpx))')
    }
  },
}

/**
 * Only the app's own script runs, whatever text the server sends. Pictures, videos and framed pages may come from any
 * https address, since merchants name them; edited articles carry style attributes.
 */
const contentPolicy = (servers: string[]): Plugin => ({
  name: 'content-policy',
  apply: 'build',
  transformIndexHtml: () => [
    {
      tag: 'meta',
      attrs: {
        'http-equiv': 'Content-Security-Policy',
        content: [
          "default-src 'self'",
          ['connect-src', "'self'", 'ws:', 'wss:', ...servers].join(' '),
          "style-src 'self'",
          "style-src-attr 'unsafe-inline'",
          "img-src 'self' https: data: blob:",
          "media-src 'self' https: blob:",
          "frame-src 'self' https:",
          "form-action 'self' https:",
          "object-src 'none'",
          "base-uri 'none'",
        ].join('; '),
      },
      injectTo: 'head-prepend',
    },
  ],
})

/**
 * Nearly everybody begins on the home tab, so its code loads along with the app's and not after it. The build fails when
 * both together are too much for a cheap phone.
 */
const firstLoad: Plugin = {
  name: 'first-load',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(html, { bundle, filename }) {
      if (!bundle || !filename.endsWith(`${root}index.html`)) return []
      const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
      const home = chunks.find(({ facadeModuleId }) => facadeModuleId?.endsWith('/pages/home/Home.vue'))
      const entry = chunks.find(({ facadeModuleId }) => facadeModuleId?.endsWith(`${root}index.html`))
      const wanted = withImports([entry, home], bundle)
      const size = wanted.reduce((sum, { code }) => sum + gzipSync(code).length, 0) / 1000
      console.log(`script until the home tab is usable: ${size.toFixed(1)} kB gzipped, of ${FIRST_LOAD_LIMIT}`)
      if (size > FIRST_LOAD_LIMIT)
        throw new Error(`The first load is too heavy: ${wanted.map(({ fileName }) => fileName)}`)
      const styles = new Set(wanted.flatMap(({ viteMetadata }) => [...(viteMetadata?.importedCss ?? [])]))
      const links = (rel: string, names: string[]) =>
        names
          .filter((name) => !html.includes(name))
          .map((name) => ({
            tag: 'link',
            attrs: { rel, crossorigin: true, href: `/${name}` },
            injectTo: 'head' as const,
          }))
      return [
        ...links('stylesheet', [...styles]),
        ...links(
          'modulepreload',
          wanted.map(({ fileName }) => fileName),
        ),
      ]
    },
  },
}

function withImports(chunks: (Rolldown.OutputChunk | undefined)[], bundle: Rolldown.OutputBundle) {
  const found = new Set<Rolldown.OutputChunk>()
  const add = (chunk?: Rolldown.OutputAsset | Rolldown.OutputChunk) => {
    if (chunk?.type !== 'chunk' || found.has(chunk)) return
    found.add(chunk)
    for (const name of chunk.imports) add(bundle[name])
  }
  chunks.forEach(add)
  return [...found]
}

const root = fileURLToPath(new URL('.', import.meta.url))
const serversOf = (env: Record<string, string>) => SERVERS.flatMap((name) => env[name] ?? [])

export default defineConfig(({ mode }) => ({
  cacheDir: `node_modules/.vite-${process.env.PORT ?? 'app'}`, // copies of the app run side by side
  plugins: [vue(), localServer(), contentPolicy(serversOf(loadEnv(mode, root))), firstLoad],
  define: { __DEV_TOOLS__: mode !== 'production' },
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  build: { rolldownOptions: { input: ['index.html', 'static/pay_html/index.html'] } },
  css: { postcss: { plugins: [rpx] } },
  server: { port: Number(process.env.PORT) || 5173 },
  preview: { port: Number(process.env.PORT) || 4173 },
  test: { include: ['test/**/*.test.ts'], environment: 'jsdom', unstubGlobals: true },
}))
