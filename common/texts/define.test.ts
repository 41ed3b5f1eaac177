/*
 * Pins down how texts are filled in, how language codes are matched and how sections merge.
 */
import { expect, test } from 'vitest'
import { defineTexts, fillText, languageFor, languageOf, messagesOf } from './define'

// A count of 0 takes the second form, since only 1 takes the first.
test.each([
  ['Write to {name}@kovra.app', { name: 'help' }, 'Write to help@kovra.app'],
  ['Memo moved | {count} memos moved', { count: 1 }, 'Memo moved'],
  ['Memo moved | {count} memos moved', { count: 0 }, '0 memos moved'],
  ['{unknown} stays', {}, '{unknown} stays'],
])('%s', (text, values, filled) => expect(fillText(text, values)).toBe(filled))

// Script counts as well as region: "zh-Hant-HK" is traditional by its "zh-hant" prefix.
test.each([
  ['zh_TW', 'zh-TW'],
  ['zh-Hant-HK', 'zh-TW'],
  ['zh-CN', 'zh'],
  ['en-US', 'en'],
  ['fr', null],
  ['', null],
])('the language code "%s" means %s', (code, language) => expect(languageOf(code)).toBe(language))

test('whoever reads a language that we lack is spoken to in English, whoever named none in Chinese', () => {
  // "zh-hk" names no script, so it falls to simplified Chinese.
  expect(['de-de', 'zh-hk', '', undefined].map(languageFor)).toEqual(['en', 'zh', 'zh', 'zh'])
})

test('files that share a section add to it, at any depth', () => {
  const text = (en: string) => ({ en, zh: en, 'zh-TW': en })
  const sections = [
    defineTexts('a', { menu: { open: text('Open') } }),
    defineTexts('a', { menu: { close: text('Close') }, title: text('Title') }),
  ]
  // Both "menu" groups survive because messagesOf descends into a group that is already there.
  expect(messagesOf(sections, 'en')).toEqual({
    a: { menu: { open: 'Open', close: 'Close' }, title: 'Title' },
  })
})
