/*
 * Lets a user list, change and delete the agent's timed tasks. Each request starts from the tasks
 * of the session's account and searches that list for the id or key in the path, so a task of
 * another account is simply not found. Changes to built-in and custom tasks run through one
 * function, which tries the new schedule before it is stored. Planning the next run is left to the
 * store.
 */
import { timeZoneOf } from '../../accounts/timeZone'
import type { AccountCall, Endpoints } from '../../http/routes'
import { isoTime } from '../agentState'
import { agentHandlers, refusals } from '../refusals'
import { nextRun } from './schedule'
import { saveTask, tasksOf, type Task } from './tasks'

/**
 * `planned_in` and `account` stay inside. A task without a next run keeps its null, and otherwise
 * the seconds become ISO time.
 */
const shown = ({
  id,
  builtin_key,
  title,
  prompt,
  status,
  schedule_type,
  schedule_expr,
  next_run_at,
}: Task) => ({
  ...{ id, builtin_key, title, prompt, status, schedule_type, schedule_expr },
  source: builtin_key ? 'builtin' : 'tool',
  next_run_at: next_run_at && isoTime(next_run_at),
})

/**
 * Even a GET may write here, since `tasksOf` creates the built-in tasks for an account that has
 * none.
 */
const ownTasks = ({ backend, session }: AccountCall) => tasksOf(backend, session.account)

/**
 * Built-in tasks are left out, so the routes by id can neither change nor delete them. Ids are
 * compared as text: "07" doesn't find task 7.
 */
const customTaskOfPath = (call: AccountCall) =>
  ownTasks(call).find((task) => !task.builtin_key && String(task.id) === call.path.id)

/**
 * Clients name the zone "Asia/Shanghai" wherever they are, and show the hours unconverted. So that a task fires when
 * the list says, that name is passed over and the user's own zone counts.
 */
function changeTask({ backend, fields, session }: AccountCall, task: Task | undefined) {
  if (!task) return refusals.noTask
  const changed = { ...task }
  // A field that wasn't sent leaves its part of the task alone, so a client can switch a task on
  // without repeating its schedule.
  if (fields.has('enabled')) changed.status = fields.flag('enabled') ? 'active' : 'paused'
  if (fields.has('schedule_expr')) {
    changed.schedule_type = fields.text('schedule_type') === 'once' ? 'once' : 'cron'
    changed.schedule_expr = fields.text('schedule_expr')
  }
  // Tried whatever the status is. A one-time task of 08:15 that is switched on again at 09:00
  // without a new moment is refused, and nothing is stored.
  if (nextRun(changed, backend.now(), timeZoneOf(backend, session.account)) === null)
    return refusals.badSchedule
  saveTask(backend, changed)
  return null
}

export const agentTaskEndpoints: Endpoints = {
  account: agentHandlers({
    'GET /api/v1/agent/cron-tasks/builtin': (call) => ({
      tasks: ownTasks(call)
        .filter((task) => task.builtin_key)
        .map(shown),
    }),
    'PUT /api/v1/agent/cron-tasks/builtin/:key': (call) =>
      changeTask(
        call,
        ownTasks(call).find((task) => task.builtin_key === call.path.key),
      ),

    'GET /api/v1/agent/cron-tasks': (call) => {
      const withBuiltin = call.fields.flag('include_builtin')
      return {
        tasks: ownTasks(call)
          .filter((task) => withBuiltin || !task.builtin_key)
          .map(shown),
      }
    },
    'PUT /api/v1/agent/cron-tasks/:id': (call) => changeTask(call, customTaskOfPath(call)),
    'DELETE /api/v1/agent/cron-tasks/:id': (call) => {
      // The DELETE below names only the id, so this search is what ties it to the account.
      const task = customTaskOfPath(call)
      if (!task) return refusals.noTask
      call.backend.database.run('DELETE FROM agent_tasks WHERE id = ?', task.id)
      return null
    },
  }),
}
