import { DBUtil } from '@web/data'
import { listenToConsole } from '@web/services'
import { useAppStore } from '@web/store'

/**
 * Keeps what the page logs, so that a user who reports a fault can send it along: errors only, or everything, as
 * the preferences say.
 */
export function keepWebLog(): void {
  listenToConsole((method, values) => {
    if (method !== 'error' && useAppStore().webLogMode !== 'full') return
    // Without a database there is no log, and saying so would be logged.
    DBUtil.addWebLog({ level: method, message: values.join(' ') }).catch(() => {})
  })
}
