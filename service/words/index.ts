/** The word index over all live memos, and what is asked of it. */
export { textOf } from '@common/memos/markup'
export { newestMemos, rankMemos, similarMemos, type MemoScope, type RankedMemo } from './ranking'
export { countLiveMemos, documentFrequencies, memosWithTag, memosWithWord, rarity } from './wordIndex'
export { isCharacter, keywordsOf, wordsOf, wordsOfKeyword } from './words'
export { asMarkdownText, beginningOf, quoteOf } from './quote'
export { shorten } from './shorten'
