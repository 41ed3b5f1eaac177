import { spawn, type StdioOptions } from 'node:child_process'

/** What the client does with its own process. */
export interface Program {
  exit(code: number): void
  /** Ends the client and starts it again, in sight and without the links that it was started for. */
  relaunch(): void
  /** What is done last, however the client ends, unless it is killed. Nothing may be awaited in it. */
  onExit(work: () => void): void
}

/** Tells the program that started the client to start it again: it may have to keep a service running. */
const RESTART_EXIT_CODE = 75

/** Tells it that no window can be opened here. */
export const NO_WINDOWS_EXIT_CODE = 69

export const nodeProgram = (release: () => void): Program => ({
  exit: (code) => process.exit(code),
  relaunch() {
    if (process.env.KOVRA_LAUNCHER === String(process.ppid)) process.exit(RESTART_EXIT_CODE)
    release()
    // Without a launcher, the input that is handed on keeps the local service running.
    const stdio: StdioOptions = ['inherit', 'ignore', 'ignore']
    spawn(process.execPath, process.argv.slice(1, 2), { detached: true, stdio }).unref()
    process.exit(0)
  },
  onExit: (work) => void process.on('exit', work),
})
