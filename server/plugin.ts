import type { Server } from 'node:http'
import { getRequestListener } from '@hono/node-server'
import type { Plugin, PreviewServer, ViteDevServer } from 'vite'
import { app } from './app.ts'
import { isServers } from './site.ts'
import { listenForSockets } from './sockets.ts'

/** Serves app and local server from one process and one port, while developing and for the built app alike. */
export function localServer(): Plugin {
  const listen = getRequestListener(app.fetch)
  const mount = ({ middlewares, httpServer }: ViteDevServer | PreviewServer) => {
    middlewares.use((request, response, next) => (isServers(request.url) ? void listen(request, response) : next()))
    if (httpServer) listenForSockets(httpServer as Server) // none under Vitest
  }
  return { name: 'local-server', configureServer: mount, configurePreviewServer: mount }
}
