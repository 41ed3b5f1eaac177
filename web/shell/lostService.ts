/** What a page does when its local service doesn't answer, or somebody else does. */
import { NO_SERVICE } from '@common/noService.mjs'
import { useSnackbar } from '@web/kit'
import { authSession, environment, host } from '@web/services'
import { readConfiguration } from '@web/services/browserEnvironment'
import { sleep } from '@web/services/pacing'
import { translate } from './i18n'
import { startAnew } from './startAnew'

const LOOKS = 12
const PAUSE_MS = 5000
/** The request that found it out tells of its failure by then, in a notice that would take the place of ours. */
const FAILURE_TOLD_MS = 1000

let isLooking = false
let strangerHeardAt = -Infinity
let hasWarned = false

/**
 * A service whose port was taken by another program starts at a new one, which takes a moment. The host knows it then,
 * and a page that is loaded anew goes there. In a browser the port of the pages may be taken too: nothing from there is
 * believed or loaded.
 */
export async function followLostService(reason: 'stranger' | 'no-answer'): Promise<void> {
  if (reason === 'stranger') strangerHeardAt = performance.now()
  if (isLooking) return
  isLooking = true
  for (let looks = 0; host.kind === 'desktop' && looks < LOOKS; looks++) {
    const address = await servedAddress().catch(() => NO_SERVICE)
    if (![NO_SERVICE, environment.configuration.serviceAddress].includes(address)) return startAnew()
    await sleep(PAUSE_MS)
  }
  isLooking = false
  if (hasWarned || performance.now() - strangerHeardAt > LOOKS * PAUSE_MS) return
  // Who is about to sign in reads it beside the form.
  if (!authSession.hasSession()) return
  hasWarned = true
  await sleep(FAILURE_TOLD_MS)
  const message = translate(host.kind === 'desktop' ? 'services.stranger' : 'services.closed')
  useSnackbar().show({ message, type: 'error', duration: 0, closable: true })
}

async function servedAddress(): Promise<string> {
  const page = await (await fetch('/index.html', { cache: 'no-store' })).text()
  return readConfiguration(new DOMParser().parseFromString(page, 'text/html')).serviceAddress
}
