// `npm start`: installs what is missing, builds what changed, starts the local service and opens the
// client. Without a display it serves the pages for a browser instead.
import { build } from './build.mjs'
import { installNodePackages, installSystemPackages } from './prepare.mjs'
import { ended, endWithNpm, listeningAddress, startProgram } from './programs.mjs'

/** The client ends so when it wants to be started again. */
const RESTART_CODE = 75

endWithNpm()
installNodePackages()
const hasDisplay = Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)
const opensWindows = hasDisplay && installSystemPackages()
await build(['web', 'service', ...(opensWindows ? ['host', 'shell', 'bridge'] : ['pageServer'])])

const running = new Set()
const start = (...program) => {
  const child = startProgram(...program)
  running.add(child)
  child.on('exit', () => running.delete(child))
  return child
}
let isStopping = false
for (const signal of ['SIGINT', 'SIGTERM'])
  process.on(signal, () => {
    isStopping = true
    for (const child of running) child.kill('SIGTERM')
  })

const service = start('service')
const serviceAddress = await listeningAddress(service)
const code = opensWindows ? await showClient() : await servePages()
// The service may belong to an earlier start, which ends it.
service.kill('SIGTERM')
await ended(service)
process.exit(code)

async function showClient() {
  for (;;) {
    const client = start('host', process.argv.slice(2), {
      KOVRA_SERVICE: serviceAddress,
      KOVRA_RESTARTS: '1',
    })
    // The host's log also lies in its data folder. Here it would bury the account to try.
    client.stdout.resume()
    const code = await ended(client)
    if (code !== RESTART_CODE || isStopping) return code ?? 1
  }
}

async function servePages() {
  const pages = start('pageServer', ['--service', serviceAddress])
  const address = await listeningAddress(pages)
  const reason = hasDisplay ? 'Until they are there,' : 'There is no display here:'
  console.log(`${reason} open the client in a browser:\n\n  ${address}\n`)
  return (await ended(pages)) ?? 1
}
