/**
 * Runs the work that outlasts a request.
 *
 *     running -> completed | failed | canceled
 *
 * All that is known about a job is in the database, so readers never depend on the process that runs it. A job that
 * is still "running" at a start was cut off: it goes on or fails then, as its kind says, and never hangs.
 */
import { setImmediate as nextTurn } from 'node:timers/promises'
import { messageOf } from '@common/errors'
import type { Backend } from '../backend'
import { findJob, framesOf, INTERRUPTED, selectJobs } from './jobs'
import type { Frame, Job, JobKind, JobStatus, RunningJob } from './jobs'

/** How long a job may keep requests waiting. */
const SLICE_MS = 12
/** A job that was cut off this often may itself be what ends the service. */
const MOST_ATTEMPTS = 3

const toJson = (value: unknown) => JSON.stringify(value ?? null)

export class JobRunner {
  readonly #backend: () => Backend
  readonly #kinds = new Map<string, JobKind>()
  readonly #running = new Map<number, AbortController>()
  /** Those who follow a job and have read all that it has told so far. */
  readonly #waiting: (() => void)[] = []
  #isStopped = false

  constructor(backend: () => Backend, kinds: readonly JobKind[]) {
    this.#backend = backend
    for (const kind of kinds) {
      if (this.#kinds.has(kind.name)) throw new Error(`Two kinds of job are named "${kind.name}"`)
      this.#kinds.set(kind.name, kind)
    }
  }

  /** Starts a job once the present request has been answered. The same key again gives the same job. */
  start<Input, Result, Progress>(
    kind: JobKind<Input, Result, Progress>,
    account: number,
    input: Input,
    key?: string,
  ): Job<Input, Result, Progress> {
    if (!this.#kinds.has(kind.name)) throw new Error(`No job file exports the kind "${kind.name}"`)
    const backend = this.#backend()
    const known = key === undefined ? null : findJob(backend, kind, account, { key })
    if (known) return known
    const { id } = backend.database.run(
      `INSERT INTO jobs (account, kind, key, status, input, created_at) VALUES (?, ?, ?, 'running', ?, ?)`,
      [account, kind.name, key ?? null, toJson(input), backend.now()],
    )
    void this.#run(kind, id)
    return findJob(backend, kind, account, { id })!
  }

  /** Ends a job now. False when it had ended already. */
  cancel(id: number): boolean {
    return this.#end(id, 'canceled')
  }

  /** Forgets a job with its frames, and so frees its key. */
  remove(id: number): void {
    this.cancel(id)
    this.#backend().database.run('DELETE FROM jobs WHERE id = ?', id)
  }

  /** The frames after a number: first those that are stored, then each as it comes, until the job has ended. */
  async *follow(id: number, after = 0): AsyncGenerator<Frame> {
    let last = after
    while (!this.#isStopped) {
      const frames = framesOf(this.#backend(), id, last)
      if (frames.length > 0) {
        last = frames.at(-1)!.number
        yield* frames
      } else if (this.#isRunning(id)) await new Promise<void>((resolve) => this.#waiting.push(resolve))
      else return
    }
  }

  /** Takes up the jobs that the last run of the service left unfinished. */
  recover(): void {
    const backend = this.#backend()
    for (const { id, kind: name, attempts } of selectJobs(backend, `status = 'running'`, [])) {
      const kind = this.#kinds.get(name)
      if (kind?.afterRestart === 'resume' && attempts < MOST_ATTEMPTS) {
        backend.database.run('UPDATE jobs SET attempts = attempts + 1 WHERE id = ?', id)
        void this.#run(kind, id)
      } else this.#end(id, 'failed', null, INTERRUPTED)
    }
  }

  /** Stops all work where it is, for the next start to take up. */
  stop(): void {
    this.#isStopped = true
    for (const controller of this.#running.values()) controller.abort()
    this.#wakeFollowers()
  }

  async #run(kind: JobKind, id: number): Promise<void> {
    const controller = new AbortController()
    this.#running.set(id, controller)
    try {
      await nextTurn()
      controller.signal.throwIfAborted()
      // The write that started it may have been taken back, and its id given to the next one.
      const job = this.#running.get(id) === controller && this.#read(id)
      if (!job || this.#isStopped) return
      const result = await kind.run(this.#workplace(job, controller))
      controller.signal.throwIfAborted()
      this.#end(id, 'completed', result)
    } catch (error) {
      if (controller.signal.aborted || !this.#isRunning(id)) return
      console.error(`A job of the kind "${kind.name}" failed:`, error)
      this.#fail(id, messageOf(error))
    } finally {
      if (this.#running.get(id) === controller) this.#running.delete(id)
      this.#wakeFollowers()
    }
  }

  #workplace({ id, account, input, progress }: Job, controller: AbortController): RunningJob {
    const backend = this.#backend()
    const { signal } = controller
    let sliceStart = performance.now()
    return {
      backend,
      id,
      account,
      input,
      progress,
      signal,
      save(reached) {
        signal.throwIfAborted()
        backend.database.run('UPDATE jobs SET progress = ? WHERE id = ?', [toJson(reached), id])
      },
      emit: (event, data) => {
        signal.throwIfAborted()
        return this.#emit(id, event, data)
      },
      breathe: async () => {
        if (performance.now() - sliceStart >= SLICE_MS) {
          await nextTurn()
          sliceStart = performance.now()
          // Its account may have been deleted meanwhile.
          if (!signal.aborted && !this.#isRunning(id)) controller.abort()
        }
        signal.throwIfAborted()
      },
    }
  }

  #emit(id: number, event: string, data: unknown): number {
    const { number } = this.#backend().database.get<{ number: number }>(
      `INSERT INTO job_frames SELECT ?1, coalesce(max(number), 0) + 1, ?2, ?3 FROM job_frames WHERE job = ?1
       RETURNING number`,
      [id, event, toJson(data)],
    )!
    this.#wakeFollowers()
    return number
  }

  #fail(id: number, error: string): void {
    try {
      this.#end(id, 'failed', null, error)
    } catch (cause) {
      // A full disk, for instance. The next start ends the job.
      console.error('A failed job could not be ended:', cause)
    }
  }

  #end(id: number, status: JobStatus, result: unknown = null, error: string | null = null): boolean {
    const backend = this.#backend()
    const hasEnded = backend.database.write(() => {
      const { changes } = backend.database.run(
        `UPDATE jobs SET status = ?, result = ?, error = ?, ended_at = ? WHERE id = ? AND status = 'running'`,
        [status, toJson(result), error, backend.now(), id],
      )
      if (changes === 0) return false
      const job = this.#read(id)!
      this.#kinds.get(job.kind)?.onEnd?.(job, { backend, emit: (event, data) => this.#emit(id, event, data) })
      return true
    })
    this.#running.get(id)?.abort()
    this.#wakeFollowers()
    return hasEnded
  }

  #read(id: number): Job | null {
    return selectJobs(this.#backend(), 'id = ?', [id])[0] ?? null
  }

  #isRunning(id: number): boolean {
    return this.#backend().database.get(`SELECT 1 FROM jobs WHERE id = ? AND status = 'running'`, id) !== null
  }

  #wakeFollowers(): void {
    for (const wake of this.#waiting.splice(0)) wake()
  }
}
