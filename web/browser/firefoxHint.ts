import { $alert } from '@web/kit'
import { translate } from '@web/shell/i18n'

let isExplained = false

/** Firefox refuses every write to the database while it remembers no history. Each write fails; the user is told once. */
export function explainClosedDatabase(reason: unknown): void {
  const isRefusal =
    reason instanceof Error &&
    reason.name === 'DatabaseClosedError' &&
    reason.message.includes('mutation operation')
  if (!isRefusal || isExplained) return
  isExplained = true
  $alert(translate('login.firefox_hint.title'), translate('common.tip'), {
    confirmButtonText: translate('login.firefox_hint.confirm'),
  }).catch(() => undefined)
}
