/**
 * The editor alone, for developers and tests, on the page's real local database. `npx vite` serves it as
 * /editor/samples/index.html. It is not shipped. `?theme=dark`, `?language=en`; `?service=http://…&token=…` lets
 * it talk to a service.
 */
import { CONFIGURATION_ELEMENT_ID, localConfiguration } from '@common/pages/configuration'
import { DBUtil } from '@web/data'
import { eventBus } from '@web/services'
import { createPage } from '@web/shell/createPage'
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

const { app, services } = createPage(EditorSamples, wish.get('language') === 'en' ? 'en' : 'zh')
services.start()
app.mount('#app')

// For whoever tries things out in the console, and for tests.
Object.assign(window, { DBUtil, eventBus })
