/** The start of every page. Views load when their route is first shown. */
import App from './App.vue'
import { claimedTwice } from './claims'
import { createPage } from './createPage'
import { features } from './features'
import { announceView } from './host/announceView'
import { stayOnPage } from './links/stayOnPage'
import { leaveWithOtherWindows } from './otherWindows'
import { followTitle } from './pageTitle'
import { createPageRouter } from './router/router'
import { syncOnceHomeIsShown } from './syncLifecycle'
import { followTheme } from './theme'
import { keepWebLog } from './webLog'

async function startPage() {
  const [claim] = claimedTwice(features)
  if (claim) throw new Error(`Two features claim the same: ${claim}`)

  const { app, services } = await createPage(App)
  const { environment } = services
  followTheme()
  leaveWithOtherWindows(environment.storage)
  keepWebLog()
  stayOnPage()
  for (const feature of features) feature.start?.()

  // The address may hand over a session, and the router asks for one.
  services.start()
  services.eventTracker.track('launch')
  const router = createPageRouter()
  followTitle(router)
  syncOnceHomeIsShown(router)
  app.use(router)
  app.mount('#app')
  void announceView(environment.host, router)
}

void startPage()
