import type { Router } from 'vue-router'
import type { HostBridge } from '@common/host/messages'

/** The host shows the window when there is something to see in it, and keeps its loader until that is painted. */
export async function announceView(host: HostBridge, router: Router): Promise<void> {
  await router.isReady()
  host.send('page-view', 'rendered')
  // The first frame begins with the callback; the second one begins when the first is on the screen.
  requestAnimationFrame(() => requestAnimationFrame(() => host.send('page-view', 'painted')))
}
