/*
 * Builds a page in the order its parts need each other: the environment, the store on its storage,
 * the services, the data layer on top of them, then texts and kit. The store must be installed
 * before the language is chosen, since the user's own is read from it. Only the translations are
 * waited for, so the app comes back with its texts ready.
 */
import { createApp, type App, type Component } from 'vue'
import type { Language } from '@common/texts/define'
import { createDataLayer, usePageData } from '@web/data'
import { registerIconSet } from '@web/icons'
import { kit } from '@web/kit'
import { alignKeyCodes, createServices, usePageServices, type Services } from '@web/services'
import { browserEnvironment } from '@web/services/browserEnvironment'
import { openHostBridge } from '@web/services/hostBridge'
import { createPageStore, useRootStore } from '@web/store'
import { followFont } from './fonts'
import { choosePageLanguage, createTranslations, deviceLanguage, usePageTranslations } from './i18n'
import { followLostService } from './lostService'
import { createPageState } from './pageState'

/**
 * Makes a page with all that views call by name: store, services, local data, texts and kit. Neither the
 * services nor the view have started: `services.start()`, then `app.mount('#app')`.
 */
export async function createPage(
  view: Component,
  wishedLanguage?: Language,
): Promise<{ app: App; services: Services }> {
  alignKeyCodes()
  const environment = browserEnvironment(openHostBridge(), (reason) => void followLostService(reason))
  const app = createApp(view)
  app.use(createPageStore(environment.storage))

  const services = createServices(environment, createPageState())
  usePageServices(services)
  usePageData(createDataLayer(services))
  services.networkManager.addListener((isOnline) => {
    // The store is set before the event goes out, so listeners of 'online' already read the new
    // state.
    useRootStore().setIsOnLine(isOnline)
    if (isOnline) services.eventBus.emit('online')
  })

  const userLanguage = useRootStore().me?.language
  // A language given by the caller wins outright, and the user, the system and the device are then
  // not consulted.
  const language =
    wishedLanguage ?? choosePageLanguage(userLanguage, environment.systemLanguage, deviceLanguage.read())
  const translations = await createTranslations(language)
  usePageTranslations(translations)
  app.use(translations).use(kit)
  // Not awaited: a slow icon set doesn't hold up the page.
  void registerIconSet()
  followFont()
  return { app, services }
}
