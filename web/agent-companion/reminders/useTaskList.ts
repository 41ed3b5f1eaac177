import { computed, reactive, ref, shallowRef } from 'vue'
import { messageOf, useAgentChatStore } from '@web/agent'
import { messageBoxConfirm } from '@web/kit'
import { newestWins, type Outcome } from '@web/services'
import { translate } from '@web/shell/i18n'
import { confirmDone, warn } from '../feedback'
import { type AgentCronTask, extractTaskList } from './cronSchedule'
import { cronTasksApi } from './cronTasksApi'
import type { ShownTask, TaskKind } from './taskKinds'

/** The tasks of one kind as the service has them. Each row may be busy, and one may be edited. */
export function useTaskList(kind: TaskKind) {
  const tasks = shallowRef<AgentCronTask[] | null>(null)
  const error = ref('')
  const editing = ref('')
  const busy = reactive(new Set<string>())
  const beginLoad = newestWins()

  async function load() {
    const isNewest = beginLoad()
    const outcome = await kind.list()
    if (!isNewest()) return
    error.value = outcome.kind === 'done' ? '' : messageOf(outcome, translate(`${kind.texts}.loadFailed`))
    if (outcome.kind === 'done') tasks.value = extractTaskList(outcome.data)
  }
  void load()

  /** Answers whether it was done. The row stays busy until the list shows it: a second press would send the same again. */
  async function change(key: string, request: Promise<Outcome>, failedKey = `${kind.texts}.saveFailed`) {
    busy.add(key)
    const outcome = await request
    if (outcome.kind === 'done') {
      void useAgentChatStore().refreshReminders()
      await load()
    }
    // Every other failure has been shown already.
    else if (outcome.kind === 'refused' && !outcome.message) warn(translate(failedKey))
    busy.delete(key)
    return outcome.kind === 'done'
  }

  function closeEditor(key: string) {
    if (editing.value === key) editing.value = ''
  }

  async function toggle({ key, isOn }: ShownTask) {
    if ((await change(key, kind.switchTo(key, !isOn))) && isOn) closeEditor(key)
  }

  async function save({ key }: ShownTask, expression: string) {
    if (!(await change(key, kind.reschedule(key, expression)))) return
    closeEditor(key)
    confirmDone(translate('agentWeixinPage.reminders.saveToast'))
  }

  async function remove({ key }: ShownTask) {
    const action = translate('agentWeixinPage.customTasks.delete')
    const isWanted = await messageBoxConfirm(translate('agentWeixinPage.customTasks.deleteConfirm'), {
      type: 'danger',
      title: action,
      confirmButtonText: action,
      cancelButtonText: translate('agentWeixinPage.reminders.cancel'),
    })
    if (
      isWanted &&
      (await change(key, cronTasksApi.deleteCronTask(key), 'agentWeixinPage.customTasks.deleteFailed'))
    )
      confirmDone(translate('agentWeixinPage.customTasks.deleteToast'))
  }

  return {
    /** Null until the first answer. */
    rows: computed(() => tasks.value && kind.rowsOf(tasks.value)),
    error,
    editing,
    busy,
    load,
    toggle,
    save,
    remove,
  }
}
