import { $alert } from '@web/kit'
import { translate } from '@web/shell/i18n'

/**
 * Firefox opens no database while it remembers no history. The views catch their own failures, so we ask it
 * ourselves, and tell the user once.
 */
export function explainRefusedDatabase(): void {
  const request = indexedDB.open('kovra-probe')
  // Else an empty database would stay behind.
  request.onupgradeneeded = () => request.transaction!.abort()
  request.onerror = (event) => {
    event.preventDefault()
    if (!request.error?.message.includes('mutation operation')) return
    $alert(translate('login.firefox_hint.title'), translate('common.tip'), {
      confirmButtonText: translate('login.firefox_hint.confirm'),
    }).catch(() => undefined)
  }
}
