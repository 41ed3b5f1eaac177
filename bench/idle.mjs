// Measures what the client costs while nobody touches it: processor time and wake-ups of all its processes together.
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { build } from '../scripts/build.mjs'
import { projectFolder } from '../scripts/prepare.mjs'
import { makeMemos } from './dataMemos.mjs'
import { load } from './modules.mjs'

const MEMOS = [5, 1000]
const MEASURED_MS = 30_000
/** The start has caches to fill and windows to prepare, long after the page is there. */
const SETTLED_MS = 40_000
const EMAIL = 'ana@example.org'

const pause = (ms) => new Promise((resolve) => setTimeout(resolve, ms))

function processesBelow(first) {
  const parents = readdirSync('/proc')
    .filter((name) => /^\d+$/.test(name))
    .map((id) => [id, /.*\) \S (\d+)/s.exec(readOrNothing(`/proc/${id}/stat`))?.[1]])
  const found = [String(first)]
  for (const parent of found) found.push(...parents.filter(([, its]) => its === parent).map(([id]) => id))
  return found
}

/** A process or a thread may end while we look at it. */
function readOrNothing(path) {
  try {
    return readFileSync(path, 'utf8')
  } catch {
    return ''
  }
}

function threadsOf(id) {
  try {
    return readdirSync(`/proc/${id}/task`)
  } catch {
    return []
  }
}

/** What each thread has used since its start, by the processor's own accounting. */
function readThreads(client) {
  const threads = new Map()
  for (const id of processesBelow(client))
    for (const thread of threadsOf(id)) {
      const folder = `/proc/${id}/task/${thread}`
      const ms = Number(readOrNothing(`${folder}/schedstat`).split(' ')[0]) / 1e6
      const wakeUps = Number(
        /^voluntary_ctxt_switches:\s*(\d+)/m.exec(readOrNothing(`${folder}/status`))?.[1],
      )
      if (ms && wakeUps) threads.set(folder, { ms, wakeUps })
    }
  return threads
}

/** What the processes that belong to each program use in the same while. */
async function measureRest(programs) {
  await pause(SETTLED_MS)
  const before = programs.map(readThreads)
  await pause(MEASURED_MS)
  return programs.map((program, index) => {
    const used = { ms: 0, wakeUps: 0 }
    for (const [thread, { ms, wakeUps }] of readThreads(program)) {
      used.ms += ms - (before[index].get(thread)?.ms ?? 0)
      used.wakeUps += wakeUps - (before[index].get(thread)?.wakeUps ?? 0)
    }
    return used
  })
}

/** An agent that is there moves its face while its panel is open. */
async function setUpAgent(service, until) {
  const { access_token } = await service.signIn(EMAIL)
  const initialize = () => service.call('POST', '/api/v1/agent/initialize', {}, access_token)
  await until('the agent', async () => (await initialize()).data.initialized)
}

async function measureClient(size, report) {
  const [
    { startDesktop, signInDesktop },
    { startDisplay },
    { run, until },
    { startTestService },
    { consentToAi },
  ] = await Promise.all(
    ['desktop', 'display', 'processes', 'service', 'ai'].map((name) => load(`tests/support/${name}.ts`)),
  )
  const service = await startTestService()
  await service.addAccount({ email: EMAIL })
  await consentToAi(service, EMAIL)
  await setUpAgent(service, until)
  const [slug] = await service.addMemos(EMAIL, makeMemos(size))
  const desktop = await startDesktop({ service })
  // On a screen of its own: here it would take the focus from the client.
  const bareDisplay = await startDisplay()
  const bare = run('gjs', ['-m', join(projectFolder, 'bench/bareWindow.js'), bareDisplay.home, 'stay'], {
    env: bareDisplay.environment,
  })
  const measure = async (view) => {
    const [used, floor] = await measureRest([desktop.client.child.pid, bare.child.pid])
    report({
      name: `idle ${view}`,
      engine: 'webkit',
      size,
      ms: Math.round(used.ms),
      floorMs: Math.round(floor.ms),
      ratio: Math.round((used.ms / floor.ms) * 100) / 100,
      percentOfCore: Math.round((used.ms / MEASURED_MS) * 1000) / 10,
      wakeUpsPerSecond: Math.round((used.wakeUps / MEASURED_MS) * 10_000) / 10,
    })
  }
  try {
    const page = await signInDesktop(desktop, service, EMAIL)
    await measure('home')
    await desktop.display.command('xdotool', 'getactivewindow', 'windowminimize')
    await desktop.window('main', ({ state }) => state.isMinimised)
    await measure('minimised')
    await desktop.display.command('wmctrl', '-a', 'kovra')
    await desktop.window('main', ({ state }) => !state.isMinimised)
    await page.click('[data-testid=agent-chat-panel-toggle]')
    await page.tellHost('pin-memo-to-desk', { slug })
    await desktop.window('pinned-memo', ({ state }) => state.isVisible)
    await measure('pinned memo and agent')
  } finally {
    await bare.stop()
    await bareDisplay.stop()
    await desktop.stop()
    await service.close()
  }
}

/** The sizes of the other benches are for work. At rest it is enough to have one page of a list, or more. */
export default async function measureIdle({ engines, report }) {
  if (!engines.includes('webkit')) return
  await build()
  for (const size of MEMOS) await measureClient(size, report)
}
