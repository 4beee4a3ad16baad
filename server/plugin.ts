import type { Server } from 'node:http'
import { fileURLToPath } from 'node:url'
import { type Plugin, type PreviewServer, runnerImport, type ViteDevServer } from 'vite'

type App = typeof import('./app.ts')

const root = fileURLToPath(new URL('..', import.meta.url))
const load = () => runnerImport<App>(`${root}server/app.ts`, { root, logLevel: 'error' })

/**
 * Serves app and local server from one process and one port, while developing and for the built app alike. Vite loads the
 * server apart from its own configuration: a change in it takes its place at the next call, and nothing restarts.
 */
export function localServer(): Plugin {
  const mount = (server: ViteDevServer | PreviewServer) => {
    const { middlewares, httpServer } = server
    if (!httpServer) return // under Vitest
    let loaded = load()
    loaded.catch(() => {}) // told to whoever calls
    const current = async () => (await loaded).module

    middlewares.use(async (request, response, next) => {
      if (!isServers(request.url)) return next()
      await current().then(({ listen }) => listen(request, response), next)
    })
    ;(httpServer as Server).on('upgrade', async (request, connection, head) => {
      if (!request.url?.startsWith('/ws/')) return // the development server has sockets of its own
      await current().then(
        ({ upgrade }) => upgrade(request, connection, head),
        () => connection.destroy(),
      )
    })

    if (!('watcher' in server)) return
    server.watcher.on('all', async (_, file) => {
      const isKnown =
        file.startsWith(`${root}server/`) || (await loaded.catch(() => undefined))?.dependencies.includes(file)
      if (!isKnown) return
      const former = loaded
      loaded = load()
      loaded.catch(() => {})
      ;(await former.catch(() => undefined))?.module.closeSockets()
    })
  }
  return { name: 'local-server', configureServer: mount, configurePreviewServer: mount }
}

const PREFIXES = ['/api/', '//api/', '/pa/log/', '/control/', '/pay/', '/img/', '/uploads/', '/media/']
const isServers = (url = '') => PREFIXES.some((prefix) => url.startsWith(prefix)) || /^\/update(\?|$)/.test(url)
