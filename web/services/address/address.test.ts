import { beforeEach, expect, test } from 'vitest'
import type { ClientEnvironment } from '../environment'
import { createServices } from '../services'
import { ScriptedService, SimulatedBrowser, createTestPage, testAuth, testConfiguration } from '../testing'
import { removeAuthTokenParams } from './query'
import { appendWebviewContext } from './webviewContext'

let browser: SimulatedBrowser
beforeEach(() => {
  const user = { '/api/v1/user/me': () => ({ code: 0, data: { id: 2 } }) }
  browser = new SimulatedBrowser({ fetch: new ScriptedService(user).fetch })
})

function openPage(address: string, place: Partial<ClientEnvironment> = {}) {
  const page = createTestPage()
  const environment = browser.openWindow({ pageAddress: () => address, ...place })
  environment.replacePageAddress = (next) => void (address = next)
  const client = createServices(environment, page)
  return { ...client, page, address: () => address, adopted: client.urlAuthAdoption.adoptUrlTokens() }
}

const APP = 'hide_menu=1&app_version='
const PHONE_APP = { isInPhoneApp: true }

test.each([
  ['/?token=a&source=x#/mine', '/?source=x#/mine'],
  ['/?refresh_token=b&token=a#/mine', '/#/mine'],
  ['/#/mine?x=1&token=a', '/#/mine?x=1'],
  ['/?my_token=a', '/?my_token=a'],
  ['/?%74oken=a&q=a%26token=b#/tray?x=?&refresh%5Ftoken=a', '/?q=a%26token=b#/tray?x=?'],
])('%s is shown as %s', (address, shown) => expect(removeAuthTokenParams(address)).toBe(shown))

test('a page opened with a token is signed in, but never with a refresh token from a link', async () => {
  const { authSession, adopted, address, page } = openPage('http://x/?token=given&refresh_token=trap')
  expect(adopted).toBe(true)
  expect([authSession.getAccessToken(), authSession.getRefreshToken()]).toEqual(['given', ''])
  expect(address()).toBe('http://x/')
  await expect.poll(() => page.user()?.id).toBe(2)
})

test('a link does not replace who is signed in, though it speaks like the phone app', () => {
  openPage('http://x/').authSession.applyAuth(testAuth())
  const { authSession, adopted, address } = openPage(`http://x/?token=other&refresh_token=other&${APP}9.0`)
  expect([adopted, authSession.getAccessToken(), address()]).toEqual([
    false,
    'access 1',
    `http://x/?${APP}9.0`,
  ])
  expect(authSession.getRefreshToken()).toBe(testAuth().refresh_token)
})

test('a token does not stay in the address for the next reload, however it is hidden', () => {
  openPage('http://x/').authSession.applyAuth(testAuth())
  for (const trap of ['?%74oken=other#/tray', '?token=other#/tray?token='])
    expect(openPage(`http://x/${trap}`).address()).toBe('http://x/#/tray')
})

test.each([
  ['5.6.3', '', null],
  ['5.6.4', 'own', expect.any(Number)],
])('in version %s of the phone app the refresh token is "%s"', (version, refreshToken, expiry) => {
  openPage('http://x/').authSession.applyAuth(testAuth())
  const address = `http://x/?token=app&refresh_token=own&${APP}${version}`
  const { authSession, adopted } = openPage(address, PHONE_APP)
  expect(adopted).toBe(true)
  expect(authSession.readAuth()).toMatchObject({ access_token: 'app', refresh_token: refreshToken })
  expect(authSession.readAuth()?.access_expires_at).toEqual(expiry)
  expect(openPage(address, PHONE_APP).adopted).toBe(false)
})

test('an address can name an environment that there is, where nobody is signed in', () => {
  const configuration = testConfiguration({ trialAddresses: { test: 'http://trial' } })
  const environmentAt = (name: string, place = { configuration }) => {
    const { urlAuthAdoption, page } = openPage(`http://x/?env=${name}`, place)
    return [urlAuthAdoption.adoptUrlApiEnv(), page.apiEnvironment()]
  }
  expect(environmentAt('TEST')).toEqual([true, 'test'])
  expect(environmentAt('testv2')).toEqual([true, 'prod'])
  for (const unknown of ['pre', 'staging']) expect(environmentAt(unknown)).toEqual([false, 'prod'])
  expect(environmentAt('test', { configuration: testConfiguration() })).toEqual([false, 'prod'])

  openPage('http://x/').authSession.applyAuth(testAuth())
  expect(environmentAt('test')).toEqual([false, 'prod'])
})

test('links inside the phone app carry on what it said', () => {
  const place = browser.openWindow({ ...PHONE_APP, pageAddress: () => `http://x/?${APP}5.7&env=pre` })
  expect(appendWebviewContext(place, '/mine?env=test&source=feedback#top')).toBe(
    '/mine?env=test&source=feedback&app_version=5.7&hide_menu=1#top',
  )
})
