/**
 * The editor alone, for developers and tests, on the page's real local database. `npx vite` serves it as
 * /editor/samples/index.html. It is not shipped. `?theme=dark`, `?language=en`; `?service=http://…&token=…` lets
 * it talk to a service.
 */
import { createApp } from 'vue'
import { CONFIGURATION_ELEMENT_ID, localConfiguration } from '@common/pages/configuration'
import { createDataLayer, DBUtil, usePageData } from '@web/data'
import { registerIconSet } from '@web/icons'
import { kit } from '@web/kit'
import { createServices, eventBus, usePageServices } from '@web/services'
import { browserEnvironment } from '@web/services/browserEnvironment'
import { openHostBridge } from '@web/services/hostBridge'
import { createTranslations, usePageTranslations } from '@web/shell/i18n'
import { createPageState } from '@web/shell/pageState'
import { createPageStore, useRootStore } from '@web/store'
import EditorSamples from './EditorSamples.vue'

const NO_SERVICE = 'http://127.0.0.1:1'

const wish = new URLSearchParams(location.search)
document.documentElement.dataset.theme = wish.get('theme') ?? 'light'
const configuration = Object.assign(document.createElement('script'), {
  type: 'application/json',
  id: CONFIGURATION_ELEMENT_ID,
  textContent: JSON.stringify(localConfiguration(wish.get('service') ?? NO_SERVICE)),
})
document.head.append(configuration)

const environment = browserEnvironment(openHostBridge())
const app = createApp(EditorSamples)
app.use(createPageStore(environment.storage))
const services = createServices(environment, createPageState())
usePageServices(services)
usePageData(createDataLayer(services))
services.networkManager.addListener((isOnline) => useRootStore().setIsOnLine(isOnline))
const translations = createTranslations(wish.get('language') === 'en' ? 'en' : 'zh')
usePageTranslations(translations)
app.use(translations).use(kit)
registerIconSet()
services.start()
app.mount('#app')

// For whoever tries things out in the console, and for tests.
Object.assign(window, { DBUtil, eventBus })
