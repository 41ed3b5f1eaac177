/** When the next of the agent's tasks is due. Whichever window hears it from the service, all of them know. */
import { onScopeDispose, ref } from 'vue'
import { isRecord } from '@common/checks'
import { environment } from '@web/services'
import { asNumber, pageStorage, storedValue } from '@web/store'
import { agentApi } from '../protocol/agentApi'
import { dataIn, textOf } from '../protocol/loose'
import { currentUserId } from './agentInsightFollowup'

const NEVER = 0

const stored = () => storedValue(`agent_next_reminder_at_${currentUserId()}`, asNumber(NEVER))

/** Epoch milliseconds; `NEVER` for a task that is off or over. */
function dueTimeOf(task: unknown): number {
  const { status, schedule_type, schedule_expr, next_run_at } = isRecord(task) ? task : {}
  const moment = next_run_at || (schedule_type === 'once' && schedule_expr)
  return (status === 'active' && Date.parse(textOf(moment))) || NEVER
}

/** `onRung` hears that a reminder which was due is no longer planned: what it said is there now. */
export function createReminders(onRung: () => void) {
  const nextReminderAt = ref(stored().read())

  async function refreshReminders(): Promise<void> {
    const outcome = await agentApi.listTasks({ status: 'all', include_builtin: true })
    const { tasks } = dataIn(outcome)
    if (outcome.kind !== 'done' || !Array.isArray(tasks)) return
    const times = tasks.map(dueTimeOf).filter((time) => time !== NEVER)
    const before = nextReminderAt.value
    nextReminderAt.value = times.length > 0 ? Math.min(...times) : NEVER
    stored().write(nextReminderAt.value)
    const wasDue = before !== NEVER && before <= environment.clock.now()
    if (wasDue && !times.includes(before)) onRung()
  }

  onScopeDispose(
    pageStorage.onOtherWindowChange((key) => {
      if (key === stored().key) nextReminderAt.value = stored().read()
    }),
  )

  return {
    forget: () => void (nextReminderAt.value = stored().read()),
    members: {
      /** Epoch milliseconds, 0 for never. It lies in the past until the service says what comes after it. */
      nextReminderAt,
      refreshReminders,
    },
  }
}
