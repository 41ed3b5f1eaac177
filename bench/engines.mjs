// Opens a page in the engines that the client runs in: `{ type(text), close() }`. What is typed are real keys.
import { execFile, spawn } from 'node:child_process'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { projectFolder } from '../scripts/prepare.mjs'
import { ended } from '../scripts/programs.mjs'

/** People who write fast leave this much time between two keys. */
const BETWEEN_KEYS_MS = 40

/** Lets a server listen on a free port of the loopback address, and answers where. */
export async function listenLocally(server) {
  await new Promise((done) => server.listen(0, '127.0.0.1', done))
  return `http://127.0.0.1:${server.address().port}`
}

export const ENGINES = {
  async chromium(address, folder) {
    const { chromium } = await import('playwright-core')
    const context = await chromium.launchPersistentContext(folder, {
      executablePath: '/usr/bin/chromium',
      args: ['--no-sandbox'],
    })
    const page = await context.newPage()
    page.on('console', (message) => message.type() === 'error' && console.error(message.text()))
    await page.goto(address)
    return {
      type: (text) => page.keyboard.type(text, { delay: BETWEEN_KEYS_MS }),
      close: () => context.close(),
    }
  },

  async webkit(address, folder) {
    const screen = spawn('Xvfb', ['-displayfd', '1', '-screen', '0', '1024x768x24', '-noreset'], {
      stdio: ['ignore', 'pipe', 'ignore'],
    })
    const [number] = await new Promise((found) =>
      screen.stdout.once('data', (data) => found(`${data}`.split('\n'))),
    )
    const env = { ...process.env, DISPLAY: `:${number}` }
    const view = spawn('gjs', ['-m', join(projectFolder, 'bench/view.js'), address, folder], {
      env,
      stdio: 'ignore',
    })
    return {
      type: (text) =>
        promisify(execFile)('xdotool', ['type', '--delay', String(BETWEEN_KEYS_MS), text], { env }),
      async close() {
        for (const program of [view, screen]) {
          program.kill()
          await ended(program)
        }
      },
    }
  },
}
