/** The start of every page. Views load when their route is first shown. */
import App from './App.vue'
import { createPage } from './createPage'
import { features } from './features'
import { announceView } from './host/announceView'
import { leaveWithOtherWindows } from './otherWindows'
import { followTitle } from './pageTitle'
import { createPageRouter } from './router/router'
import { syncOnceHomeIsShown } from './syncLifecycle'
import { followTheme } from './theme'

const { app, services } = createPage(App)
const { environment } = services
followTheme()
leaveWithOtherWindows(environment.storage)
for (const feature of features) feature.start?.()

// The address may hand over a session, and the router asks for one.
services.start()
const router = createPageRouter()
followTitle(router)
syncOnceHomeIsShown(router)
app.use(router)
app.mount('#app')
void announceView(environment.host, router)
