import { isAiEnabled } from '../../accounts/aiSwitch'
import type { Backend } from '../../backend'
import type { DueWork } from '../../jobs/due'
import { addConversation } from '../conversations/conversations'
import { languageOfAccount, respond } from '../conversations/respond'
import { answerTask } from '../rules/answer'
import { saveTask, type Task } from './tasks'

/** One write speaks and plans the next run from now on: however long the service was down, a task fires once. */
function fire(backend: Backend, task: Task): void {
  const { account, title, prompt } = task
  const isSilent = !isAiEnabled(backend, account)
  backend.database.write(() => {
    const ending = isSilent ? 'missed' : 'completed'
    saveTask(backend, { ...task, status: task.schedule_type === 'once' ? ending : 'active' })
    if (isSilent) return
    const conversation = addConversation(backend, account, { channel: 'cron', title })
    const language = languageOfAccount(backend, account)
    respond(backend, account, { conversation, channel: 'cron', language }, (reply, agent) =>
      answerTask(reply, agent, prompt),
    )
  })
}

export const remindersDue: DueWork = (backend) => {
  const { database } = backend
  for (const task of database.all<Task>(
    'SELECT * FROM agent_tasks WHERE next_run_at <= ? ORDER BY next_run_at',
    backend.now(),
  ))
    fire(backend, task)

  // Nine o'clock stays nine o'clock for a user who has travelled.
  const moved = database.all<Task>(
    `SELECT agent_tasks.* FROM agent_tasks JOIN accounts ON accounts.id = account
     WHERE next_run_at IS NOT NULL AND schedule_type = 'cron' AND planned_in != time_zone`,
  )
  for (const task of moved) saveTask(backend, task)
}
