/*
 * Works out a whole answer and starts the job that tells it. The rule writes into a Reply and acts
 * on the account through an Agent, which can rename itself and add reminders. Steps and answer
 * then become the input of the job, which needs no rule any more. All of this happens within one
 * database write, together with the link from the job to its conversation.
 */
import { languageFor, type Language } from '@common/texts/define'
import { accountOf } from '../../accounts/accounts'
import { timeZoneOf } from '../../accounts/timeZone'
import type { Backend } from '../../backend'
import { simulatedLine, type AiScript } from '../../simulation/ai'
import { zoneClock } from '../../time'
import { changeSettings, settingsOf } from '../agentState'
import { notebookOf } from '../notebookOf'
import { scheduleOf } from '../reminders/schedule'
import { addTask } from '../reminders/tasks'
import type { Agent } from '../rules/answer'
import { Reply } from '../rules/reply'
import { touchConversation } from './conversations'
import { agentResponseJob, type ResponseJob, type Turn } from './response.job'

export const languageOfAccount = (backend: Backend, account: number): Language =>
  languageFor(accountOf(backend, account).language)

function agentOf(backend: Backend, account: number): Agent {
  // The local date is read back as midnight UTC below, so getUTCDay gives the weekday in the
  // account's own zone, whatever the server's zone is.
  const clock = zoneClock(timeZoneOf(backend, account))
  return {
    name: settingsOf(backend, account).agent_name,
    notebook: notebookOf(backend, account, clock),
    weekday: new Date(clock.textOf(backend.now()).slice(0, 10)).getUTCDay(),
    rename: (agent_name) => changeSettings(backend, account, { agent_name }),
    remind(wish, subject) {
      // Gives null where the wish yields no schedule or the task no first time. Otherwise the rule
      // gets the first 16 characters of that time in the account's zone.
      const schedule = scheduleOf(wish, backend.now(), clock)
      const first = schedule && addTask(backend, account, subject, schedule)
      return first ? clock.textOf(first).slice(0, 16) : null
    },
  }
}

interface Occasion extends Omit<Turn, 'steps' | 'answer' | 'script'> {
  script?: AiScript | null
  /** The same key again gives the same response. */
  key?: string
}

/** Lets a rule work out an answer, and begins to tell it. */
export function respond(
  backend: Backend,
  account: number,
  { script, key, ...occasion }: Occasion,
  rule: (reply: Reply, agent: Agent) => void,
): ResponseJob {
  return backend.database.write(() => {
    const reply = new Reply(occasion.language)
    // With a script the rule does not run at all, so nothing is renamed, no reminder is made and
    // the steps stay empty.
    if (!script) rule(reply, agentOf(backend, account))
    const answer = script
      ? (script.text ?? '')
      : [...reply.paragraphs, `*${simulatedLine(occasion.language)}*`].join('\n\n')
    const turn = { ...occasion, steps: reply.steps, answer, script: script ?? undefined }
    // The job comes first because its id goes into the row that ties it to the conversation.
    const job = backend.jobs.start(agentResponseJob, account, turn, key)
    backend.database.run('INSERT INTO agent_responses VALUES (?, ?)', [job.id, occasion.conversation])
    touchConversation(backend, occasion.conversation)
    return job
  })
}
