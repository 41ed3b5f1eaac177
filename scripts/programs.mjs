// Starts the built programs and ends them again.
import { spawn, spawnSync } from 'node:child_process'
import { join } from 'node:path'
import { projectFolder } from './prepare.mjs'

/**
 * npm ends its shell but not what runs inside: without this, stopping `npm start` would leave the
 * programs behind.
 */
export function endWithNpm() {
  const parent = process.ppid
  if (!process.env.npm_lifecycle_event || parent === 1) return
  setInterval(() => {
    if (process.ppid !== parent) process.kill(process.pid, 'SIGTERM')
  }, 500).unref()
}

/** Builds in a process of its own: the tools hold hundreds of megabytes, and a launcher lives long. */
export function buildApart(names) {
  const { status } = spawnSync(process.execPath, [join(projectFolder, 'scripts/build.mjs'), ...names], {
    stdio: 'inherit',
  })
  if (status !== 0) process.exit(1)
}

/**
 * Starts `dist/NAME/main.mjs`.
 * @param {string} name
 * @param {string[]} [args]
 * @param {{ environment?: NodeJS.ProcessEnv, input?: 'ignore' | 'pipe' | import('node:stream').Stream }} [options]
 */
export function startProgram(name, args = [], { environment = {}, input = 'ignore' } = {}) {
  return spawn(process.execPath, [join(projectFolder, 'dist', name, 'main.mjs'), ...args], {
    stdio: [input, 'pipe', 'inherit'],
    env: { ...process.env, ...environment },
  })
}

export const ended = (child) =>
  new Promise((resolve) => {
    if (child.exitCode !== null || child.signalCode !== null) resolve(child.exitCode)
    else child.on('exit', resolve)
  })

/**
 * Settles with the address on which a program listens, or on which an earlier start of it does or did, and shows
 * all else that it says.
 */
export function listeningAddress(child) {
  return new Promise((resolve, reject) => {
    let rest = ''
    child.stdout.on('data', (chunk) => {
      const lines = (rest + chunk).split('\n')
      rest = lines.pop()
      for (const line of lines) {
        const [, address] = /^(?:already |usually )?listening on (\S+)$/.exec(line) ?? []
        if (address) resolve(address)
        else console.log(line)
      }
    })
    child.on('exit', (code) => reject(new Error(`ended with code ${code}`)))
  })
}
