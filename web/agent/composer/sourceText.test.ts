import { expect, test } from 'vitest'
import { getMemoUrl } from '@common/pages/memoAddress'
import { tokenizeMessageText } from '../text/messageTokens'
import { type Edit, getMemoReferenceAt, normalizeMemoLinkBoundaries, withMemoLinks } from './sourceText'

const MEMO = getMemoUrl('m1')
/** "|" marks the caret. */
const edit = (text: string): Edit => ({ text: text.replace('|', ''), caret: text.indexOf('|') })

test.each([
  ['see https://a.example/x.', ['see ', 'https://a.example/x', '.']],
  ['（https://a.example）。', ['（', 'https://a.example', '）。']],
  [`${MEMO}&from=x`, [MEMO, '&from=x']],
  [`${MEMO}和${MEMO}`, [MEMO, '和', MEMO]],
  ['', ['']],
])('%j is split into %j', (text, values) => {
  expect(tokenizeMessageText(text).map(({ value }) => value)).toEqual(values)
})

test('a memo gets a space behind it, and the caret stays behind its character', () => {
  expect(normalizeMemoLinkBoundaries(edit(`${MEMO}茶|${MEMO}好`))).toEqual(edit(`${MEMO} 茶|${MEMO} 好`))
})

test('a mention is an "@" that begins a word', () => {
  const texts = ['@|', 'a @te|a', '看书，@茶|', 'a@b|', '@a b|', '看@茶，|', '|@a']
  expect(texts.map((text) => getMemoReferenceAt(edit(text))?.query)).toEqual([
    '',
    'te',
    '茶',
    undefined,
    undefined,
    undefined,
    undefined,
  ])
})

test('a memo is added to a draft once, also beside one whose address begins the same', () => {
  expect(withMemoLinks(`${MEMO}0 \n`, [MEMO, `${MEMO}0`, MEMO])).toBe(`${MEMO}0 ${MEMO} `)
})
