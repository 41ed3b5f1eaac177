import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { isText } from '@common/checks'
import { expect, test, vi } from 'vitest'
import { StoreManager } from './settings'
import { temporaryFolder } from './testing/temporaryFolder'

test('settings survive a restart, and a dot in a key steps into a nested record', () => {
  const path = join(temporaryFolder(), 'data', 'config.json')
  const store = new StoreManager(path)
  store.set('trayFeature', 'close')
  store.set('updateError-5.25.42', true)

  const later = new StoreManager(path)
  expect(later.getAll()).toEqual({ trayFeature: 'close', 'updateError-5': { 25: { 42: true } } })
  expect(later.get('updateError-5.25.42')).toBe(true)
})

test('a value of another form than expected is the default', () => {
  const store = new StoreManager(join(temporaryFolder(), 'config.json'))
  store.set('lang', { hidden: 'in a record' })
  expect(store.get('lang', 'zh', isText)).toBe('zh')
})

test.each(['{"lang": "en"', '["a list"]', ''])('a file that holds %j is moved aside, not lost', (text) => {
  const silence = vi.spyOn(console, 'error').mockReturnValue()
  const path = join(temporaryFolder(), 'config.json')
  writeFileSync(path, text)
  const store = new StoreManager(path)
  expect(store.getAll()).toEqual({})
  expect(readFileSync(`${path}.bad`, 'utf8')).toBe(text)
  expect(store.set('lang', 'en')).toBe(true)
  silence.mockRestore()
})

test('a key that names nothing, or the root of all records, changes nothing', () => {
  const silence = vi.spyOn(console, 'error').mockReturnValue()
  const path = join(temporaryFolder(), 'config.json')
  const store = new StoreManager(path)
  expect([store.set('', 1), store.set('__proto__.lang', 'en'), existsSync(path)]).toEqual([
    false,
    false,
    false,
  ])
  expect(store.get('', 'fallback', isText)).toBe('fallback')
  expect(silence.mock.lastCall?.[0]).toBe('Failed to get key "":')
  silence.mockRestore()
})

test('several settings are set at once, and what is deleted is gone after a restart', () => {
  const path = join(temporaryFolder(), 'config.json')
  const store = new StoreManager(path)
  const told = vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(console, 'log').mockReturnValue()

  expect(store.setMultiple({ 'updateError-5.25.42': true, '': 1, theme: 'dark' })).toBe(false)
  expect(store.setMultiple(null as never)).toBe(false)
  expect(told.mock.calls.map(([prefix]) => prefix)).toEqual([
    'Failed to set key "":',
    'Failed to set multiple values:',
  ])
  expect([store.has('updateError-5.25.42'), store.has('updateError-5.26'), store.has('')]).toEqual([
    true,
    false,
    false,
  ])
  expect([store.delete('updateError-5.25.42'), store.delete('updateError-5.25.42')]).toEqual([true, false])

  const later = new StoreManager(path)
  expect([later.has('updateError-5.25.42'), later.get('theme'), later.getSize(), later.getPath()]).toEqual([
    false,
    'dark',
    2,
    path,
  ])
  expect([later.clear(), new StoreManager(path).getAll()]).toEqual([true, {}])
})
