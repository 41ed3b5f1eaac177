// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { allHotkeys } from '@common/hotkeys'
import { claimedTwice } from './claims'
import { describeDrafts } from './drafts'
import { features } from './features'
import { ownHotkeys } from './home/hotkeys'
import { choosePageLanguage, createTranslations } from './i18n'

test('every feature is found, and nothing is claimed twice', () => {
  // Guards the next check, which an empty list of features would pass as well.
  expect(features.flatMap(({ routes = [] }) => routes.map(({ name }) => name))).toContain('mine')
  expect(claimedTwice(features)).toEqual([])
  // The route has no name, so it claims its path alone. Each claim is reported at its second
  // appearance, which gives two entries here.
  const one = { hotkeys: { agent() {} }, routes: [{ path: '/a', redirect: '/' }] }
  expect(claimedTwice([one, one])).toEqual(['hotkeys agent', 'path /a'])
})

test('every hotkey of the pages does something', () => {
  // Editors handle these themselves, so no feature lists them and they are named by hand. A new
  // hotkey that nobody carries out shows up in `idle`.
  const ofEditors = ['newBlank', 'save', 'agentSend']
  const ofFeatures = features.flatMap(({ hotkeys = {} }) => Object.keys(hotkeys))
  const carriedOut = new Set([...ofEditors, ...Object.keys(ownHotkeys!), ...ofFeatures])
  // The compiler asks the host for those of the desktop client.
  const idle = allHotkeys.filter(({ action, isDesktopOnly }) => !isDesktopOnly && !carriedOut.has(action))
  expect(idle).toEqual([])
})

// The second row leads to the memo although it comes later. The last has two kinds and no memo, so
// the words turn general while the key stays that of the first draft.
test.each([
  [['draft:new'], 'draft', 'draft:new'],
  [['draft:perspective:new', 'draft:edit:a'], 'draft', 'draft:edit:a'],
  [['draft:agent_chat_draft'], 'agentUi.unsent', 'draft:agent_chat_draft'],
  [['draft:perspective:new'], 'unsaved', 'draft:perspective:new'],
  [['draft:feedback', 'draft:agent_chat_draft'], 'unsaved', 'draft:feedback'],
])('signing out with %j speaks of "%s", and leads back to %s', (keys, warning, key) => {
  const said = describeDrafts(keys)
  expect([said?.warning.replace('components.logout.tips.', ''), said?.key]).toEqual([warning, key])
})

test('texts are read in the language of the page', async () => {
  // The version holds signs that message formats often treat as syntax. As a parameter it has to
  // come out unchanged.
  const { t } = (await createTranslations('en')).global
  expect([t('common.cancel'), t('appHeader.version', { version: 'a@b | {c}' })]).toEqual([
    'Cancel',
    'Version a@b | {c}',
  ])
})

// Without a user's language, the one last spoken decides, and "zh" stands in where there is none,
// even on an English system. With a user's language that has no texts, the system decides: "zh-HK"
// gives "zh" and "ja" gives "en", though "zh" was spoken last.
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
