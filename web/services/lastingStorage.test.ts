/*
 * Plays the death of the process behind local storage: an earlier snapshot takes the place of what
 * was stored.
 */
import { expect, test } from 'vitest'
import { lastingStorage } from './lastingStorage'
import { SimulatedBrowser } from './testing'

test('what this page changed last is there again after the process behind local storage has died, and nothing older than what another window wrote', async () => {
  const browser = new SimulatedBrowser()
  const other = browser.openWindow().storage
  const { storage, sessionStorage } = browser.openWindow()
  const lasting = lastingStorage(storage, sessionStorage)
  lasting.setItem('shared', 'mine')
  lasting.setItem('draft', 'half')
  lasting.setItem('sent', 'a thought')
  other.setItem('shared', 'theirs')
  // Lets the other window's change arrive, so that 'mine' is no longer remembered.
  await Promise.resolve()
  const onDisk = [...browser.stored]
  lasting.setItem('draft', 'half a thought')
  lasting.removeItem('sent')

  // Takes the mark of life away too; the next access then repeats the remembered changes,
  // including the removal of 'sent'.
  sessionStorage.keys().forEach(sessionStorage.removeItem)
  onDisk.forEach(([key, text]) => browser.stored.set(key, text))
  expect(lasting.getItem('draft')).toBe('half a thought')
  expect(Object.fromEntries(browser.stored)).toEqual({ shared: 'theirs', draft: 'half a thought' })
})
