import { reactive, ref, shallowRef } from 'vue'
import { newestWins, type Outcome } from '@web/services'
import { translate } from '@web/shell/i18n'
import { messageOf, warn } from '../feedback'
import { type AgentCronTask, extractTaskList } from './cronSchedule'

/** One list of tasks as the service has it. Rows are named by a key; each may be busy, and one may be edited. */
export function useTaskList(list: () => Promise<Outcome>, loadFailedKey: string) {
  /** Null until the first answer. */
  const tasks = shallowRef<AgentCronTask[] | null>(null)
  const error = ref('')
  const editing = ref('')
  const busy = reactive(new Set<string>())
  const beginLoad = newestWins()

  async function load() {
    const isNewest = beginLoad()
    const outcome = await list()
    if (!isNewest()) return
    error.value = outcome.kind === 'done' ? '' : messageOf(outcome, translate(loadFailedKey))
    if (outcome.kind === 'done') tasks.value = extractTaskList(outcome.data)
  }
  void load()

  /** The row stays busy until the list shows the change: a second press would else send the same again. */
  async function change(
    key: string,
    request: () => Promise<Outcome>,
    failedKey: string,
    onDone?: () => void,
  ) {
    if (busy.has(key)) return
    busy.add(key)
    const outcome = await request()
    if (outcome.kind === 'done') {
      onDone?.()
      await load()
      // Every other failure has been shown already.
    } else if (outcome.kind === 'refused' && !outcome.message) warn(translate(failedKey))
    busy.delete(key)
  }

  const toggleEditing = (key: string) => void (editing.value = editing.value === key ? '' : key)

  return { tasks, error, editing, busy, change, toggleEditing }
}
