import type { Server } from 'node:http'
import { fileURLToPath } from 'node:url'
import { type Plugin, type PreviewServer, runnerImport, type ViteDevServer } from 'vite'

type App = typeof import('./app.ts')

const root = fileURLToPath(new URL('..', import.meta.url))
const load = () => runnerImport<App>(`${root}server/app.ts`, { root, logLevel: 'error' })

/**
 * Serves app and local server from one process and one port, while developing and for the built app alike. Vite loads the
 * server apart from its own configuration: a change in it is there at the next call, and nothing restarts.
 */
export function localServer(): Plugin {
  const mount = (server: ViteDevServer | PreviewServer) => {
    const { middlewares, httpServer } = server
    if (!httpServer) return // under Vitest
    let loaded: ReturnType<typeof load> | undefined
    const current = async () => {
      loaded ??= load()
      return (await loaded).module
    }
    current().catch(() => {}) // whoever calls is told

    middlewares.use((request, response, next) => {
      if (isServers(request.url)) current().then(({ listen }) => listen(request, response), next)
      else next()
    })
    const upgrades = httpServer as Server
    upgrades.on('upgrade', (request, connection, head) => {
      if (!request.url?.startsWith('/ws/')) return // the development server has sockets of its own
      current().then(
        ({ upgrade }) => upgrade(request, connection, head),
        () => connection.destroy(),
      )
    })

    if (!('watcher' in server)) return
    server.watcher.on('all', async (_, file) => {
      const former = loaded
      const app = await former?.catch(() => undefined)
      // One that failed to load can't tell what it is made of, and any file may mend it.
      const isKnown = !app || file.startsWith(`${root}server/`) || app.dependencies.includes(file)
      if (!isKnown || loaded !== former) return
      loaded = undefined
      app?.module.closeSockets()
    })
  }
  return { name: 'local-server', configureServer: mount, configurePreviewServer: mount }
}

/** `/outside/` is for pages that play other people's sites. */
const PREFIXES = ['/api/', '//api/', '/pa/log/', '/control/', '/pay/', '/img/', '/uploads/', '/outside/', '/media/']
const isServers = (url = '') => PREFIXES.some((prefix) => url.startsWith(prefix)) || /^\/update(\?|$)/.test(url)
