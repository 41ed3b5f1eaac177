import { beforeEach, expect, test, vi } from 'vitest'
import { Credentials } from './keychain'
import type { SystemName } from './platform/desktop'
import { openClient } from './testing/openClient'

beforeEach(() => void vi.spyOn(console, 'log').mockReturnValue())

/**
 * The main window gets the focus because a read with any proof but "none" gives an empty password
 * otherwise.
 */
async function open(system: SystemName = 'mac') {
  const { app, desktop } = await openClient({ system })
  const main = desktop.window('main')
  main.focus()
  return { credentials: new Credentials(app), keychain: desktop.keychain!, store: app.store, main }
}

test('without a keychain nothing is saved or found', async () => {
  const { credentials, main } = await open('linux')
  expect(credentials.status()).toMatchObject({ isCredentialPlatform: false, canPromptTouchID: false })
  expect(await credentials.save('ana@mail.example', 'secret')).toBe(false)
  expect([await credentials.list(''), await credentials.get('ana@mail.example', 'none', main)]).toEqual([
    [],
    '',
  ])
})

test('names are asked of the keychain once, found in any case, and follow saving and deleting', async () => {
  const { credentials, keychain, store, main } = await open()
  // Written past Credentials, so the name is in no settings yet and has to come from a listing.
  // Both lists start before it is known; the second, in its turn, finds what the first has kept.
  await keychain.write('kovra-desktop-account', 'Ana@mail.example', 'one')
  expect(await Promise.all([credentials.list(' ANA '), credentials.list('bo')])).toEqual([
    ['Ana@mail.example'],
    [],
  ])
  // The account is trimmed, while the password keeps its spaces.
  await credentials.save('bo@mail.example ', ' two ')
  expect(await credentials.get('bo@mail.example', 'none', main)).toBe(' two ')
  expect(await credentials.delete('Ana@mail.example')).toBe(true)
  expect(await credentials.list('')).toEqual(['bo@mail.example'])
  // Still one listing: saving and deleting change the kept names themselves.
  expect([keychain.listings, store.get('credentialAccountNames')]).toEqual([1, ['bo@mail.example']])
  expect(JSON.stringify(store.getAll())).not.toContain('two')
})

test.each([
  ['accepts', 'always', true, 'secret', 1],
  ['declines', 'if-possible', true, '', 1],
  ['missing', 'if-possible', true, 'secret', 0],
  ['missing', 'always', true, '', 0],
  ['accepts', 'if-possible', false, '', 0],
] as const)(
  'Touch ID %s, asked %s, window in sight: %s',
  async (touchId, proof, isShown, password, prompts) => {
    const { credentials, keychain, main } = await open()
    await credentials.save('ana', 'secret')
    keychain.touchId = touchId
    if (!isShown) main.hide()
    const read = () => credentials.get('ana', proof, main)
    // Both reads have the same key and share one promise, hence one prompt where Touch ID is asked
    // for.
    expect([await Promise.all([read(), read()]), keychain.prompts]).toEqual([[password, password], prompts])
  },
)
