/**
 * The start of every page, in this order: what the page runs on, its store, the services and local data
 * that views call by name, and last the views. Views load when their route is first shown.
 */
import { createApp } from 'vue'
import { createDataLayer, usePageData } from '@web/data'
import { registerIconSet } from '@web/icons'
import { kit } from '@web/kit'
import { createServices, usePageServices } from '@web/services'
import { browserEnvironment } from '@web/services/browserEnvironment'
import { openHostBridge } from '@web/services/hostBridge'
import { createPageStore, useRootStore } from '@web/store'
import App from './App.vue'
import { features } from './features'
import { followFont } from './fonts'
import { choosePageLanguage, createTranslations, usePageTranslations } from './i18n'
import { leaveWithOtherWindows } from './otherWindows'
import { createPageState } from './pageState'
import { followTitle } from './pageTitle'
import { announceView } from './host/announceView'
import { createPageRouter } from './router/router'
import { syncOnceHomeIsShown } from './syncLifecycle'
import { followTheme } from './theme'

const host = openHostBridge()
const environment = browserEnvironment(host)
const app = createApp(App)
app.use(createPageStore(environment.storage))

const services = createServices(environment, createPageState())
usePageServices(services)
usePageData(createDataLayer(services))
services.networkManager.addListener((isOnline) => useRootStore().setIsOnLine(isOnline))

followTheme()
followFont()
leaveWithOtherWindows(environment.storage)

const language = choosePageLanguage(useRootStore().me?.language, environment.systemLanguage)
const translations = createTranslations(language)
usePageTranslations(translations)
app.use(translations).use(kit)
registerIconSet()
for (const feature of features) feature.start?.()
// The address may hand over a session, and the router asks for one.
services.start()
const router = createPageRouter()
followTitle(router)
syncOnceHomeIsShown(router)
app.use(router)
app.mount('#app')
void announceView(host, router)
