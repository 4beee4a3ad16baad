import type { Plugin } from 'vite'

const NIGHT = '#151316'
/** They lie in `public`. Phones cut their corners, so what they show keeps to the middle. */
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
  },
}
