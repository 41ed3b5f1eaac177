/** Programs that a test starts. Each is ended by its own id, and its output kept for a failing test. */
import { type ChildProcess, spawn, type SpawnOptions } from 'node:child_process'
import { createServer } from 'node:net'

export interface Running {
  readonly child: ChildProcess
  /** All that it wrote so far. */
  output(): string
  /** Settles with the first match in its output; fails when it ends before. */
  waitFor(pattern: RegExp): Promise<RegExpExecArray>
  readonly ended: Promise<number | string>
  stop(signal?: NodeJS.Signals): Promise<void>
}

export function run(command: string, args: readonly string[], options: SpawnOptions = {}): Running {
  // A test's process that is killed can't stop what it started: the system does. On a Turkish one, the tool takes no "SIG"
  // before a signal's name.
  const child = spawn('setpriv', ['--pdeathsig', 'KILL', command, ...args], {
    stdio: ['ignore', 'pipe', 'pipe'],
    ...options,
  })
  let text = ''
  const readers = new Set<() => void>()
  for (const stream of [child.stdout, child.stderr])
    stream?.on('data', (chunk: Buffer) => {
      text += chunk.toString()
      for (const read of readers) read()
    })
  const ended = new Promise<number | string>((resolve) => {
    child.on('error', (error) => resolve(error.message))
    child.on('exit', (code, signal) => resolve(code ?? signal ?? 'unknown'))
  })
  // A test that ran out of time never stops what it started.
  const end = () => child.kill('SIGKILL')
  process.once('exit', end)
  void ended.then(() => process.off('exit', end))
  return {
    child,
    ended,
    output: () => text,
    waitFor: (pattern) =>
      new Promise((resolve, reject) => {
        const read = () => {
          const match = pattern.exec(text)
          if (!match) return
          readers.delete(read)
          resolve(match)
        }
        readers.add(read)
        read()
        void ended.then((end) => reject(new Error(`${command} ended (${end}) without ${pattern}:\n${text}`)))
      }),
    async stop(signal = 'SIGTERM') {
      child.kill(signal)
      const force = setTimeout(() => child.kill('SIGKILL'), 5000)
      await ended
      clearTimeout(force)
    },
  }
}

/** A port that was free a moment ago, for programs that can't choose one themselves. */
export function freePort(): Promise<number> {
  return new Promise((resolve, reject) => {
    const server = createServer().on('error', reject)
    server.listen(0, '127.0.0.1', () => {
      const { port } = server.address() as { port: number }
      server.close(() => resolve(port))
    })
  })
}

/** Asks again and again until the answer is true-ish, and tells what it waited for when it gives up. */
export async function until<Answer>(
  what: string,
  ask: () => Answer | Promise<Answer>,
  timeout = 30_000,
  pause = 25,
): Promise<NonNullable<Answer>> {
  const end = Date.now() + timeout
  for (;;) {
    const answer = await ask()
    if (answer) return answer
    if (Date.now() > end) throw new Error(`Waited in vain for ${what}`)
    await new Promise((resolve) => setTimeout(resolve, pause))
  }
}
