// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { claimedTwice } from './claims'
import { draftKindOf, features } from './features'
import { choosePageLanguage, createTranslations } from './i18n'

test('every feature is found, and nothing is claimed twice', () => {
  expect(features.flatMap(({ routes = [] }) => routes.map(({ name }) => name))).toContain('mine')
  expect(claimedTwice(features)).toEqual([])
  const one = { hotkeys: { agent() {} }, routes: [{ path: '/a', redirect: '/' }] }
  expect(claimedTwice([one, one])).toEqual(['hotkeys agent', 'path /a'])
})

test.each([
  [['draft:new'], 'a memo'],
  [['draft:perspective:new', 'draft:new'], 'a memo'],
  [['draft:agent_chat_draft'], 'agentUi.unsent'],
  [['draft:perspective:new'], 'other'],
  [['draft:feedback', 'draft:agent_chat_draft'], 'other'],
])('signing out with %j speaks of %s', (keys, said) => {
  const kind = draftKindOf(keys)
  expect(kind ? (kind.warning ?? 'other') : 'a memo').toBe(said)
})

test('texts are read in the language of the page', async () => {
  const { t } = (await createTranslations('en')).global
  expect([t('common.cancel'), t('appHeader.version', { version: 'a@b | {c}' })]).toEqual([
    'Cancel',
    'Version a@b | {c}',
  ])
})

test.each([
  [undefined, 'en-US', null, 'zh'],
  [undefined, 'en-US', 'zh-TW', 'zh-TW'],
  ['zh_TW', 'en-US', 'en', 'zh-TW'],
  ['fr', 'zh-HK', null, 'zh'],
  ['fr', 'ja', 'zh', 'en'],
] as const)('a user whose language is %s reads, on a system in %s that last spoke %s, %s', (...given) => {
  const [user, system, last, language] = given
  expect(choosePageLanguage(user, system, last)).toBe(language)
})
