// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { features } from './features'
import { choosePageLanguage, createTranslations } from './i18n'

test('every feature is found, and no two share a route or a sheet', () => {
  const names = features.flatMap((feature) => [
    ...(feature.routes ?? []).map(({ name }) => `route ${String(name)}`),
    ...Object.keys(feature.sheets ?? {}).map((type) => `sheet ${type}`),
  ])
  expect(names).toContain('route mine')
  expect(new Set(names).size).toBe(names.length)
})

test('texts are read in the language of the page', () => {
  const { t } = createTranslations('en').global
  expect([t('common.cancel'), t('appHeader.version', { version: 'a@b | {c}' })]).toEqual([
    'Cancel',
    'Version a@b | {c}',
  ])
})

test.each([
  [undefined, 'en-US', 'zh'],
  ['zh_TW', 'en-US', 'zh-TW'],
  ['fr', 'zh-HK', 'zh'],
  ['fr', 'ja', 'en'],
] as const)('a user whose language is %s on a system in %s reads %s', (user, system, language) => {
  expect(choosePageLanguage(user, system)).toBe(language)
})
