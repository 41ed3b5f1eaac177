// Measures the start: from the first process to the painted main page, beside a bare window with an empty one. The first
// process is the client's own, or the launcher, which also looks for changes and starts the local service.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtemp, rm } from 'node:fs/promises'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { createInterface } from 'node:readline'
import { build } from '../scripts/build.mjs'
import { projectFolder } from '../scripts/prepare.mjs'
import { ended } from '../scripts/programs.mjs'

/**
 * One more round runs ahead of these and is not counted. The median of 15 is the eighth time in
 * order.
 */
const ROUNDS = 15

/**
 * The keys are the names in the report, the values are paths within the project folder.
 */
const PROGRAMS = { start: 'dist/host/main.mjs', 'start by the launcher': 'scripts/start.mjs' }

/**
 * With `-displayfd 1` Xvfb picks a free display itself and writes its number to its output once it
 * is ready. An output of "7" and a line end becomes the display ":7".
 */
async function startScreen() {
  const options = ['-screen', '0', '1400x1000x24', '-nolisten', 'tcp', '-noreset']
  const screen = spawn('Xvfb', ['-displayfd', '1', ...options], { stdio: ['ignore', 'pipe', 'ignore'] })
  const [number] = await once(screen.stdout, 'data')
  return { display: `:${String(number).trim()}`, stop: () => (screen.kill(), ended(screen)) }
}

async function timeBareWindow(environment, folder) {
  const start = performance.now()
  const program = spawn('gjs', ['-m', join(projectFolder, 'bench/bareWindow.js'), folder], {
    env: environment,
    stdio: ['ignore', 'pipe', 'ignore'],
  })
  // The window's first output stops the clock. Nothing kills the program, so it has to end by
  // itself for the next line to go on.
  await once(program.stdout, 'data')
  const time = performance.now() - start
  await ended(program)
  return time
}

/** The client covers its start with a window that closes in the moment in which the main page has painted. */
async function timeClient(program, environment, folder, round) {
  // The name differs for each program and round, as in "channel-main.mjs-3", so a socket left by
  // an earlier client is not taken for this one's.
  const channel = join(folder, `channel-${basename(program)}-${round}`)
  const start = performance.now()
  const client = spawn(process.execPath, [join(projectFolder, program)], {
    env: { ...environment, KOVRA_DATA: join(folder, 'kovra'), KOVRA_TEST_CHANNEL: channel },
    stdio: 'ignore',
  })
  const ask = await openChannel(channel)
  for (;;) {
    const windows = await ask('windows')
    // The window that covers the start still counts here, so the list comes down to one only when
    // it has closed. The pause of 4 ms between questions is about as much as the time can run
    // over.
    if (windows.length === 1 && windows[0].role === 'main' && windows[0].state.isVisible) break
    await new Promise((resolve) => setTimeout(resolve, 4))
  }
  const time = performance.now() - start
  client.kill()
  // The next measurement begins only after this client is gone, so the two neither compete nor
  // share the data folder at the same time.
  await ended(client)
  return time
}

async function openChannel(path) {
  for (;;) {
    // Until the client listens, connecting fails and `once` rejects on the error event. That
    // becomes false here, and the next try takes a new socket.
    const socket = connect(path)
    const isOpen = await once(socket, 'connect').then(
      () => true,
      () => false,
    )
    if (isOpen) {
      const lines = createInterface(socket)
      // Answers carry nothing that tells which question they belong to. Ask again only after the
      // last answer has come, or two questions would both take the same line.
      return async (name) => {
        socket.write(`${JSON.stringify({ name, payload: null })}\n`)
        const [line] = await once(lines, 'line')
        return JSON.parse(line).value
      }
    }
    await new Promise((resolve) => setTimeout(resolve, 4))
  }
}

const median = (times) => times.sort((a, b) => a - b)[times.length >> 1]

export default async function measureStart({ engines, report }) {
  if (!engines.includes('webkit')) return
  await build()
  const folder = await mkdtemp(join(tmpdir(), 'kovra-bench-'))
  const screen = await startScreen()
  // The programs get only these settings, with a home in the temporary folder, so the user's own
  // settings and data stay out of the measurement.
  const environment = {
    PATH: process.env.PATH,
    HOME: folder,
    DISPLAY: screen.display,
    WEBKIT_DISABLE_DMABUF_RENDERER: '1',
    NO_AT_BRIDGE: '1',
  }
  const bare = []
  const times = Object.fromEntries(Object.keys(PROGRAMS).map((name) => [name, []]))
  try {
    // One round for nothing: it fills the caches of the system, and makes the data folder.
    for (let round = 0; round <= ROUNDS; round++) {
      const floor = await timeBareWindow(environment, folder)
      if (round > 0) bare.push(floor)
      for (const [name, program] of Object.entries(PROGRAMS)) {
        const time = await timeClient(program, environment, folder, round)
        if (round > 0) times[name].push(time)
      }
    }
  } finally {
    // This also runs when a round fails. The screen goes first, then the folder.
    await screen.stop()
    await rm(folder, { recursive: true, force: true, maxRetries: 5 })
  }
  const floorMs = Math.round(median(bare))
  for (const name of Object.keys(PROGRAMS)) {
    const ms = Math.round(median(times[name]))
    // The ratio keeps two decimals: 900 ms over a floor of 400 ms gives 2.25.
    report({ name, engine: 'webkit', size: 1, ms, floorMs, ratio: Math.round((ms / floorMs) * 100) / 100 })
  }
}
