/** What a subject writes to have work done that outlasts a request, and how it reads about that work. */
import type { Backend } from '../backend'

export type JobStatus = 'running' | 'completed' | 'failed' | 'canceled'

/** A job as it is stored. Times are Unix seconds. */
export interface Job<Input = unknown, Result = unknown, Progress = unknown> {
  id: number
  account: number
  kind: string
  key: string | null
  status: JobStatus
  input: Input
  /** What the job saved last. */
  progress: Progress | null
  result: Result | null
  /** Why it failed: the message of what was thrown, or `INTERRUPTED`. */
  error: string | null
  /** More than 1 when it went on after a restart. */
  attempts: number
  created_at: number
  ended_at: number | null
}

/** The error of a job that did not outlive a restart. */
export const INTERRUPTED = 'interrupted'

/** One piece of what a job tells while it runs. Numbers begin at 1 and have no gaps. */
export interface Frame {
  number: number
  event: string
  data: unknown
}

/** Keeps a frame, hands it to all who follow, and answers its number. */
export type Emit = (event: string, data: unknown) => number

/** What a job works with. Once it is canceled or the service stops, each of these functions throws. */
export interface RunningJob<Input = unknown, Progress = unknown> {
  backend: Backend
  id: number
  account: number
  input: Input
  /** Null at first. After a restart, what was saved last: go on from there. */
  progress: Progress | null
  signal: AbortSignal
  /** Keeps how far the job is. In one `database.write` with the work itself, no work is done twice. */
  save(progress: Progress): void
  emit: Emit
  /** Lets waiting requests be answered. Await it in every long loop: it costs nothing until it is time. */
  breathe(): Promise<void>
}

export interface JobKind<Input = unknown, Result = unknown, Progress = unknown> {
  name: string
  /** `resume` calls `run` again, with the saved progress and the frames so far. */
  afterRestart: 'resume' | 'fail'
  run(job: RunningJob<Input, Progress>): Promise<Result>
  /** Called once, however the job ends, in the write that ends it: the place for a closing frame. */
  onEnd?(job: Job<Input, Result, Progress>, parts: { backend: Backend; emit: Emit }): void
}

type JobRow = Job<string, string, string>

/** The jobs that a condition chooses. The subjects use the functions below. */
export function selectJobs<Input, Result, Progress>(
  { database }: Backend,
  condition: string,
  values: (string | number)[],
): Job<Input, Result, Progress>[] {
  return database.all<JobRow>(`SELECT * FROM jobs WHERE ${condition}`, values).map((row) => ({
    ...row,
    input: JSON.parse(row.input) as Input,
    progress: JSON.parse(row.progress!) as Progress,
    result: JSON.parse(row.result!) as Result,
  }))
}

/** One of an account's jobs, by its id or by the key that it was started with. */
export function findJob<Input, Result, Progress>(
  backend: Backend,
  kind: JobKind<Input, Result, Progress>,
  account: number,
  by: { id: number } | { key: string },
): Job<Input, Result, Progress> | null {
  const [column, value] = 'id' in by ? ['id', by.id] : ['key', by.key]
  const condition = `account = ? AND kind = ? AND ${column} = ?`
  return selectJobs<Input, Result, Progress>(backend, condition, [account, kind.name, value])[0] ?? null
}

/** An account's jobs of one kind, newest first. */
export function listJobs<Input, Result, Progress>(
  backend: Backend,
  kind: JobKind<Input, Result, Progress>,
  account: number,
  { status, limit = -1 }: { status?: JobStatus; limit?: number } = {},
): Job<Input, Result, Progress>[] {
  const condition = `account = ?1 AND kind = ?2 AND ?3 IN ('', status) ORDER BY id DESC LIMIT ?4`
  return selectJobs(backend, condition, [account, kind.name, status ?? '', limit])
}

export function framesOf({ database }: Backend, job: number, after = 0): Frame[] {
  return database
    .all<Frame & { data: string }>(
      'SELECT number, event, data FROM job_frames WHERE job = ? AND number > ? ORDER BY number',
      [job, after],
    )
    .map((row) => ({ ...row, data: JSON.parse(row.data) as unknown }))
}
