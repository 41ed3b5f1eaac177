/*
 * Plays the WeChat endpoints with a scripted service and follows one store through loading,
 * unbinding and a failed reload. The services must be in use and signed in before the store makes
 * its first request.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { createServices, usePageServices } from '@web/services'
import { createTestPage, ScriptedService, SimulatedBrowser, testAuth } from '@web/services/testing'
import { useWechatInfoStore } from './wechatInfo'

test('the bound account is named until it is unbound, or cannot be read again', async () => {
  // Read at each request, so turning it off later makes the next load fail.
  let isReachable = true
  const data = { wechat_open_id: 'o1', wechat_nickname: 'Ana', bind_qrcode_url: 'https://code.example' }
  const { fetch } = new ScriptedService({
    '/api/v1/wechat/info': () => (isReachable ? { code: 0, data } : 'nothing'),
    '/api/v1/wechat/unbind': () => ({ code: 0 }),
  })
  const services = createServices(new SimulatedBrowser({ fetch }).openWindow(), createTestPage())
  services.authSession.applyAuth(testAuth())
  usePageServices(services)
  setActivePinia(createPinia())
  const store = useWechatInfoStore()
  // A function, so that each check reads the store anew.
  const facts = () => [store.wechat_nickname, store.wechat_bind_qrcode_url, store.wechat_info_loading]

  await store.loadWechatInfo()
  expect(facts()).toEqual(['Ana', 'https://code.example', false])
  await store.unbindWechat()
  // Unbinding clears the name but keeps the code's address.
  expect(facts()).toEqual([null, 'https://code.example', false])
  isReachable = false
  await store.loadWechatInfo()
  // A load clears the earlier facts before it asks, so a failed one leaves nulls.
  expect(facts()).toEqual([null, null, false])
})
