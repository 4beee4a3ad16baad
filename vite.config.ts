import { gzipSync } from 'node:zlib'
import vue from '@vitejs/plugin-vue'
import type { Plugin as PostcssPlugin } from 'postcss'
import type { Plugin } from 'vite'
import { loadEnv } from 'vite'
import { defineConfig } from 'vitest/config'
import { root, withImports } from './build/bundle.ts'
import { homeScreen } from './build/homeScreen.ts'
import { worker } from './build/worker.ts'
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
  'VITE_PHOTO_STORAGE',
]
/** The phones that the app promises to run on. Functions that these lack stand in src/platform/older.ts. */
const OLDEST = ['safari15.4', 'chrome92']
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

/** Browsers that know this note compile a file's functions beside the page's own thread, not at their first call. */
const compileAhead: Plugin = {
  name: 'compile-ahead',
  apply: 'build',
  generateBundle: {
    order: 'post', // the note must come first in the file
    handler(_, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type === 'chunk') file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
      }
    },
  },
}

/** The home tab comes along with the app's own script. The build fails when both are too much for a cheap phone. */
const firstLoad: Plugin = {
  name: 'first-load',
  apply: 'build',
  generateBundle(_, bundle) {
    const entry = Object.values(bundle).find(
      (file) => file.type === 'chunk' && file.facadeModuleId === `${root}index.html`,
    )
    const wanted = withImports(entry, bundle)
    const size = wanted.reduce((sum, { code }) => sum + gzipSync(code).length, 0) / 1000
    console.log(`script until the home tab is usable: ${size.toFixed(1)} kB gzipped, of ${FIRST_LOAD_LIMIT}`)
    if (size > FIRST_LOAD_LIMIT)
      throw new Error(`The first load is too heavy: ${wanted.map(({ fileName }) => fileName)}`)
  },
}

const serversOf = (env: Record<string, string>) => SERVERS.flatMap((name) => env[name] ?? [])

export default defineConfig(({ mode }) => ({
  cacheDir: `node_modules/.vite-${process.env.PORT ?? 'app'}`, // copies of the app run side by side
  plugins: [
    vue(),
    localServer(),
    contentPolicy(serversOf(loadEnv(mode, root))),
    homeScreen,
    compileAhead,
    firstLoad,
    worker,
  ],
  // Neither the app nor Vant describes components by options, and every phone would load what reads them.
  define: { __DEV_TOOLS__: mode !== 'production', __VUE_OPTIONS_API__: false },
  resolve: { alias: { '@': `${root}src` } },
  build: {
    target: OLDEST,
    rolldownOptions: {
      input: ['index.html', 'static/pay_html/index.html'],
      checks: { ineffectiveDynamicImport: false }, // the home tab's, on purpose
    },
  },
  css: { postcss: { plugins: [rpx] } },
  server: { port: Number(process.env.PORT) || 5173 },
  preview: { port: Number(process.env.PORT) || 4173 },
  test: { include: ['test/**/*.test.ts'], environment: 'jsdom', unstubGlobals: true, testTimeout: 30_000 },
}))
