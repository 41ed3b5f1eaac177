import { EnhancedLogger } from '../log/logging'
import type { DesktopWindow } from '../platform/desktop'

/** A page that dies again so soon would go on dying. */
const GOOD_RUN = 10_000

const log = new EnhancedLogger('app')

/** Starts the page of a small window anew when its process has died. What was written in it is kept as a draft. */
export function recoverPage(
  window: DesktopWindow,
  { beforeReload, giveUp = () => window.destroy() }: { beforeReload?: () => void; giveUp?: () => void },
): void {
  let reloadedAt = -Infinity
  window.on('page-crashed', ({ reason }) => {
    log.error(`The page of the ${window.role} window ended`, reason)
    if (Date.now() - reloadedAt < GOOD_RUN) return giveUp()
    reloadedAt = Date.now()
    beforeReload?.()
    window.reload()
  })
}
