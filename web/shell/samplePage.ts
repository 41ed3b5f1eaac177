/**
 * Starts a page that shows one feature alone, for developers and tests, on the page's real local database. Such
 * pages are not shipped: `npx vite` serves them, `KOVRA_SAMPLES=1 node scripts/build.mjs web` builds them.
 * `?theme=dark`, `?language=en`; `?service=http://…&token=…` lets them talk to a service.
 */
import type { Component } from 'vue'
import { NO_SERVICE } from '@common/noService.mjs'
import { CONFIGURATION_ELEMENT_ID, localConfiguration } from '@common/pages/configuration'
import { DBUtil } from '@web/data'
import { eventBus } from '@web/services'
import { createPage } from './createPage'

export async function startSamplePage(samples: Component) {
  const wish = new URLSearchParams(location.search)
  document.documentElement.dataset.theme = wish.get('theme') ?? 'light'
  const configuration = Object.assign(document.createElement('script'), {
    type: 'application/json',
    id: CONFIGURATION_ELEMENT_ID,
    textContent: JSON.stringify(localConfiguration(wish.get('service') ?? NO_SERVICE)),
  })
  document.head.append(configuration)

  const { app, services } = await createPage(samples, wish.get('language') === 'en' ? 'en' : 'zh')
  services.start()
  app.mount('#app')

  // For whoever tries things out in the console, and for tests.
  Object.assign(window, { DBUtil, eventBus })
}
