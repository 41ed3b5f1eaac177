/**
 * Makes small pictures in a process of its own. Whatever somebody calls a picture, the service goes on: one that takes
 * too long ends that process alone.
 */
import { type ChildProcess, spawn } from 'node:child_process'
import program from './smallPictureProgram.js?raw'

export type Made =
  /** Empty where none can be made in time. */
  | { kind: 'small'; small: Uint8Array }
  /** Lists can show the picture itself. */
  | { kind: 'whole' }
  /** It is too large, or no picture. */
  | { kind: 'none' }
  /** The library isn't made for every system. */
  | { kind: 'no-library'; reason: string }

/** The process itself gives up on a picture that asks for too much work. This is for one that stands still. */
const LONGEST_MS = 60_000
const KEPT_IDLE_MS = 10_000

export class PictureMaker {
  #process: ChildProcess | undefined
  #idle: NodeJS.Timeout | undefined
  #answer: (made: Made | null) => void = () => undefined

  /** Takes one picture at a time. The system may end the process, for want of memory for instance: then it tries again. */
  async make(picture: Uint8Array): Promise<Made> {
    return (await this.#try(picture)) ?? (await this.#try(picture)) ?? { kind: 'none' }
  }

  /** Null when the process has ended. */
  async #try(picture: Uint8Array): Promise<Made | null> {
    clearTimeout(this.#idle)
    const running = (this.#process ??= this.#start())
    const tooLong = setTimeout(() => running.kill('SIGKILL'), LONGEST_MS)
    const made = await new Promise<Made | null>((resolve) => {
      this.#answer = resolve
      // Where it can't be sent, the process has ended, and says so.
      running.send(picture, () => undefined)
    })
    clearTimeout(tooLong)
    // It is still at work.
    if (made?.kind === 'small' && !made.small.length) this.#end()
    this.#idle = setTimeout(() => this.#end(), KEPT_IDLE_MS).unref()
    return made
  }

  #start(): ChildProcess {
    const started = spawn(process.execPath, ['--input-type=module', '--eval', program, import.meta.url], {
      // It learns from the end of its channel that the service has ended, and holds nothing else of it open.
      stdio: ['ignore', 'ignore', 'ignore', 'ipc'],
      serialization: 'advanced',
    })
    started.unref()
    started.channel?.unref()
    started.on('message', (made) => this.#process === started && this.#answer(made as Made))
    const onEnd = () => {
      if (this.#process !== started) return
      this.#process = undefined
      this.#answer(null)
    }
    return started.on('exit', onEnd).on('error', onEnd)
  }

  #end(): void {
    const ended = this.#process
    this.#process = undefined
    ended?.kill('SIGKILL')
  }
}
