/*
 * Stores the agent's timed tasks, one row each, with the next run worked out ahead. The job that
 * fires tasks picks rows by `next_run_at` alone, so whatever changes a status or schedule has to
 * go through `saveTask`, which plans anew. A null there keeps a task from firing.
 */
import { timeZoneOf } from '../../accounts/timeZone'
import type { Backend } from '../../backend'
import { shorten } from '../../words'
import { nextRun, type Schedule } from './schedule'

export interface Task extends Schedule {
  id: number
  account: number
  builtin_key: string | null
  title: string
  prompt: string
  status: 'active' | 'paused' | 'completed' | 'missed'
  /**
   * In seconds. Null unless the task is active, and for a built-in task that was never switched
   * on.
   */
  next_run_at: number | null
  /**
   * The zone that `next_run_at` was worked out in. When the account's zone no longer matches, a
   * repeating task is planned again.
   */
  planned_in: string | null
}

const LONGEST_TITLE = 30

/** Each runs the skill of its name. They are off until the user wants them. */
const BUILTIN_TASKS = [
  ['replay', '昨日回声', '0 22 * * *'],
  ['knowledge_extend', '每日新知', '30 12 * * *'],
  ['on_this_day', '那年今日', '0 9 * * *'],
  ['motivation', '幸福灵药', '0 18 * * *'],
  ['dreaming', '昨天的梦', '0 8 * * *'],
] as const

export function tasksOf({ database }: Backend, account: number): Task[] {
  const read = () => database.all<Task>('SELECT * FROM agent_tasks WHERE account = ? ORDER BY id', account)
  const tasks = read()
  // One built-in row is taken as proof that all are there, so an entry added to the list later
  // doesn't reach accounts that already have theirs.
  if (tasks.some((task) => task.builtin_key)) return tasks
  // In one write, because a half-filled set would pass the check above and never be completed.
  database.write(() => {
    for (const [key, phrase, expression] of BUILTIN_TASKS)
      database.run(
        `INSERT INTO agent_tasks (account, builtin_key, title, prompt, status, schedule_type, schedule_expr)
         VALUES (?1, ?2, ?3, ?3, 'paused', 'cron', ?4)`,
        [account, key, phrase, expression],
      )
  })
  // Read again, for the ids that the database gave.
  return read()
}

/** Answers when it fires first. A task that never would is not made. */
export function addTask(
  backend: Backend,
  account: number,
  prompt: string,
  schedule: Schedule,
): number | null {
  // Read once, so that the stored zone is the one that the first run was planned in.
  const zone = timeZoneOf(backend, account)
  const first = nextRun(schedule, backend.now(), zone)
  if (first === null) return null
  backend.database.run(
    `INSERT INTO agent_tasks (account, title, prompt, status, schedule_type, schedule_expr, next_run_at, planned_in)
     VALUES (?, ?, ?, 'active', ?, ?, ?, ?)`,
    [
      account,
      shorten(prompt, LONGEST_TITLE),
      prompt,
      schedule.schedule_type,
      schedule.schedule_expr,
      first,
      zone,
    ],
  )
  return first
}

/** Stores a task's state and schedule, and plans its next run from now on. */
export function saveTask(backend: Backend, task: Task): void {
  const zone = timeZoneOf(backend, task.account)
  // Counted from now, not from the run before: "0 9 * * *" saved at ten gives nine tomorrow. A
  // status other than active clears the run.
  const next = task.status === 'active' ? nextRun(task, backend.now(), zone) : null
  // Title and prompt are not written, so a change to them in `task` is lost.
  backend.database.run(
    'UPDATE agent_tasks SET status = ?, schedule_type = ?, schedule_expr = ?, next_run_at = ?, planned_in = ? WHERE id = ?',
    [task.status, task.schedule_type, task.schedule_expr, next, zone, task.id],
  )
}
