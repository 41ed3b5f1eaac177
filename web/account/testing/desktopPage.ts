/*
 * Sets up what code under test expects of a running page, without mounting anything. Services come
 * first, on a simulated window with a scripted host, then the store on that window's storage, then
 * English texts. The user is set last, through the store just installed.
 */
import { createApp } from 'vue'
import type { User } from '@common/service/answer'
import { createServices, usePageServices } from '@web/services'
import { createScriptedHost, createTestPage, SimulatedBrowser } from '@web/services/testing'
import { createTranslations, usePageTranslations } from '@web/shell/i18n'
import { createPageStore, useRootStore } from '@web/store'

/** Store, texts and services of a signed-in page, in a desktop client whose host the test plays. */
export async function openDesktopPage(system: 'linux' | 'mac' | 'ohos') {
  const host = createScriptedHost('desktop')
  Object.assign(host.shared, { system })
  const window = new SimulatedBrowser().openWindow({ host })
  usePageServices(createServices(window, createTestPage()))
  // This app is never mounted; it is there to install the store, which `useRootStore` needs below.
  createApp({}).use(createPageStore(window.storage))
  usePageTranslations(await createTranslations('en'))
  const root = useRootStore()
  root.setMe({ id: 1, email: 'ana@mail.example' } as User)
  return { host, root }
}
