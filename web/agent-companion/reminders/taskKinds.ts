/** The two kinds of scheduled tasks: which rows each shows, and how a row is changed at the service. */
import { BUILTIN_CRON_TASKS } from '@web/agent'
import type { Outcome } from '@web/services'
import { translate } from '@web/shell/i18n'
import {
  type AgentCronTask,
  builtinTaskTitle,
  describeSchedule,
  dropPastOnceTasks,
  isActiveTask,
  isOnceTask,
  parseScheduleExpr,
} from './cronSchedule'
import { cronTasksApi, repeating } from './cronTasksApi'

export interface ShownTask {
  /** Names the task to the service. */
  key: string
  title: string
  description?: string
  /** When it runs, in words and as the service has it. */
  schedule: string
  expression?: string
  isOn: boolean
  /** A task that runs once has no switch, and one that the service doesn't know can't be switched. */
  switching: 'possible' | 'impossible' | 'none'
  isEditable: boolean
}

export interface TaskKind {
  /** Where its title and its messages stand in the catalogue. */
  texts: string
  list(): Promise<Outcome>
  rowsOf(tasks: readonly AgentCronTask[]): ShownTask[]
  switchTo(key: string, enabled: boolean): Promise<Outcome>
  reschedule(key: string, expression: string): Promise<Outcome>
  /** The user's own tasks can be deleted, and may run monthly. */
  isCustom: boolean
}

/** The five that every agent has. Their names come from the client, their state from the service. */
export const BUILTIN_TASKS: TaskKind = {
  texts: 'agentWeixinPage.reminders',
  list: cronTasksApi.listBuiltinCronTasks,
  rowsOf: (tasks) =>
    BUILTIN_CRON_TASKS.map(({ builtin_key: key, display_name, description }) => {
      const task = tasks.findLast(({ builtin_key }) => builtin_key === key)
      const isOn = isActiveTask(task)
      return {
        key,
        title: display_name,
        description,
        schedule: isOn
          ? describeSchedule(task, translate)
          : translate('agentWeixinPage.reminders.disabledLabel'),
        expression: task?.schedule_expr,
        isOn,
        switching: task ? 'possible' : 'impossible',
        isEditable: isOn,
      }
    }),
  switchTo: (key, enabled) => cronTasksApi.updateBuiltinCronTask(key, { enabled }),
  reschedule: (key, expression) =>
    cronTasksApi.updateBuiltinCronTask(key, { enabled: true, ...repeating(expression) }),
  isCustom: false,
}

/** Those that the agent made because the user asked. The repeating ones come first. */
export const CUSTOM_TASKS: TaskKind = {
  texts: 'agentWeixinPage.customTasks',
  list: cronTasksApi.listCronTasks,
  rowsOf: (tasks) =>
    dropPastOnceTasks(tasks)
      .filter(({ status }) => status !== 'deleted')
      .sort((a, b) => Number(isOnceTask(a)) - Number(isOnceTask(b)))
      .map((task) => ({
        key: String(task.id),
        title: builtinTaskTitle(task, translate('agentWeixinPage.customTasks.untitled')),
        description: task.prompt,
        schedule: describeSchedule(task, translate),
        expression: task.schedule_expr,
        isOn: isActiveTask(task),
        switching: isOnceTask(task) ? 'none' : 'possible',
        isEditable: !isOnceTask(task) && parseScheduleExpr(task.schedule_expr).kind !== 'custom',
      })),
  switchTo: (id, enabled) => cronTasksApi.updateCronTask(id, { enabled }),
  reschedule: (id, expression) => cronTasksApi.updateCronTask(id, repeating(expression)),
  isCustom: true,
}
