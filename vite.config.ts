import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import type { Plugin as PostcssPlugin } from 'postcss'
import type { Plugin } from 'vite'
import { defineConfig } from 'vitest/config'
import { localServer } from './server/plugin.ts'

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
const contentPolicy = (server: string): Plugin => ({
  name: 'content-policy',
  apply: 'build',
  transformIndexHtml: () => [
    {
      tag: 'meta',
      attrs: {
        'http-equiv': 'Content-Security-Policy',
        content: [
          "default-src 'self'",
          `connect-src 'self' ws: wss: ${server}`,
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

export default defineConfig(({ mode }) => ({
  cacheDir: `node_modules/.vite-${process.env.PORT ?? 'app'}`, // copies of the app run side by side
  plugins: [vue(), localServer(), contentPolicy(process.env.VITE_SERVER ?? '')],
  define: { __DEV_TOOLS__: mode !== 'production' },
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  css: { postcss: { plugins: [rpx] } },
  server: { port: Number(process.env.PORT) || 5173 },
  preview: { port: Number(process.env.PORT) || 4173 },
  test: { include: ['test/**/*.test.ts'], environment: 'jsdom', unstubGlobals: true },
}))

void FIRST_LOAD_LIMIT
