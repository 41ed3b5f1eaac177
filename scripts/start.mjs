// `npm start`: installs what is missing, builds what changed, starts the local service and opens the
// client. Without a display it serves the pages for a browser instead.
import { build } from './build.mjs'
import { installNodePackages, installSystemPackages } from './prepare.mjs'
import { ended, endWithNpm, listeningAddress, startProgram } from './programs.mjs'

/** The client ends so when it wants to be started again. */
const RESTART_CODE = 75
/** … and so when it finds no display. */
const NO_WINDOWS_CODE = 69
/** A client that so often wants to be started again within a minute would never stop. */
const MOST_QUICK_RESTARTS = 5

endWithNpm()
installNodePackages()
const hasDisplay = Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)
const opensWindows = hasDisplay && installSystemPackages()
await build(['web', 'service', ...(opensWindows ? ['host', 'shell', 'bridge'] : [])])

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
const code = (opensWindows ? await showClient() : null) ?? (await servePages())
// The service may belong to an earlier start, which ends it.
service.kill('SIGTERM')
await ended(service)
process.exit(code)

/** Answers the code with which the client has ended, or null where it can't open windows. */
async function showClient() {
  const starts = []
  for (;;) {
    starts.push(Date.now())
    const client = start('host', process.argv.slice(2), {
      KOVRA_SERVICE: serviceAddress,
      KOVRA_RESTARTS: '1',
    })
    // The host's log also lies in its data folder. Here it would bury the account to try.
    client.stdout.resume()
    const code = await ended(client)
    if (isStopping) return code ?? 1
    if (code === NO_WINDOWS_CODE && starts.length === 1) return null
    if (code !== RESTART_CODE) return code ?? 1
    if (Date.now() - starts.at(-MOST_QUICK_RESTARTS) < 60_000) {
      console.error('kovra has ended again and again. Your memos are safe. Please start it once more later.')
      return 1
    }
  }
}

async function servePages() {
  await build(['pageServer'])
  const pages = start('pageServer', ['--service', serviceAddress])
  const address = await listeningAddress(pages)
  const reason = hasDisplay && !opensWindows ? 'Until they are there,' : 'There is no display here:'
  console.log(`${reason} open the client in a browser:\n\n  ${address}\n`)
  return (await ended(pages)) ?? 1
}
