// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { createApp } from 'vue'
import { createServices, usePageServices } from '@web/services'
import { ScriptedService, SimulatedBrowser, testAuth } from '@web/services/testing'
import { createPageStore } from '@web/store'
import { createTranslations, usePageTranslations } from './i18n'
import { createPageState } from './pageState'

test('all windows learn who signed in when the phone app hands over the session of another user', async () => {
  const service = new ScriptedService({ '/api/v1/user/me': () => ({ code: 0, data: { id: 2 } }) })
  const browser = new SimulatedBrowser({ fetch: service.fetch })
  const translations = await createTranslations('en')
  function openPage(address: string) {
    const window = browser.openWindow({ isInPhoneApp: true, pageAddress: () => address })
    createApp({}).use(createPageStore(window.storage))
    usePageTranslations(translations)
    const services = createServices(window, createPageState())
    usePageServices(services)
    return services
  }
  browser.stored.set('me', JSON.stringify({ id: 1, name: 'Ana' }))
  openPage('http://x/').authSession.applyAuth(testAuth())

  openPage('http://x/?token=bens&hide_menu=1&app_version=5.7').urlAuthAdoption.adoptUrlTokens()
  const known = () => JSON.parse(browser.stored.get('me') ?? 'null') as unknown
  expect(known()).not.toMatchObject({ id: 1 })
  await expect.poll(known).toEqual({ id: 2, access_token: 'bens' })
})
