// Modules of the journeys, for benches: they know how to start the client and the service, and to lead them.
import { join } from 'node:path'
import { createServer } from 'vite'
import { projectFolder } from '../scripts/prepare.mjs'

let server

/** Answers what `file` exports. It stays usable for good: the service loads some of its libraries late. */
export async function load(file) {
  server ??= createServer({
    root: projectFolder,
    configFile: false,
    logLevel: 'error',
    resolve: { alias: { '@common': join(projectFolder, 'common'), '@web': join(projectFolder, 'web') } },
    appType: 'custom',
    server: { middlewareMode: true, ws: false, watch: null },
    optimizeDeps: { noDiscovery: true },
  })
  return (await server).ssrLoadModule(`/${file}`)
}
