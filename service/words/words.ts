/** What counts as a word, for memos and for questions alike. */
import { EMPTY_CHARACTERS, EMPTY_CHINESE_WORDS, EMPTY_WORDS } from './emptyWords'

/** Scripts that put no blanks between their words. */
const UNSPACED = '\\p{Script=Han}\\p{Script=Hiragana}\\p{Script=Katakana}'
const RUNS = new RegExp(`([${UNSPACED}]+)|(?:(?![${UNSPACED}])[\\p{L}\\p{N}\\p{M}])+`, 'gu')
const BEGINS_UNSPACED = new RegExp(`^[${UNSPACED}]`, 'u')
const NO_WORDS = /https?:\/\/[!-~]+|(?<=[a-z])['’](?:s|t|d|m|re|ve|ll)\b/g
/** Longer ones are keys or noise. */
const LONGEST_WORD = 40

const runsOf = (text: string) => text.normalize('NFKC').toLowerCase().replace(NO_WORDS, ' ').matchAll(RUNS)
const isTelling = (word: string) => word.length > 1 && word.length <= LONGEST_WORD && !EMPTY_WORDS.has(word)

/** Brings the common forms of an English word together: "hikes", "hiked" and "hiking" are all "hik". */
function stemOf(word: string): string {
  if (word.length < 4) return word
  const singular = word.replace(/(?<=..)ies$/, 'y').replace(/(?<![su])s$/, '')
  const bare = singular.replace(/(?<=[aeiouy].{0,40})(?<=...)(?:ing|(?<!e)ed)$/, '')
  return (bare === singular ? bare : bare.replace(/(?<=..)([bdgmnprt])\1$/, '$1')).replace(/(?<=...)e$/, '')
}

/**
 * The words of a plain text as the index knows them: stems, and of Chinese each character and each pair of
 * neighbours, since any dictionary would cut the same word differently in two sentences. Quick, but not for reading.
 */
export function wordsOf(text: string): Set<string> {
  const words = new Set<string>()
  for (const [run, unspaced] of runsOf(text)) {
    if (!unspaced) {
      if (isTelling(run)) words.add(stemOf(run))
      continue
    }
    let before = ''
    for (const character of run) {
      const isEmpty = EMPTY_CHARACTERS.has(character)
      if (!isEmpty) words.add(character)
      const isEmptyPair =
        (isEmpty && EMPTY_CHARACTERS.has(before)) || EMPTY_CHINESE_WORDS.has(before + character)
      if (before && !isEmptyPair) words.add(before + character)
      before = character
    }
  }
  return words
}

/** One Chinese character: it says less than a word, being part of many. */
export const isCharacter = (word: string): boolean => BEGINS_UNSPACED.test(word) && [...word].length === 1

const EMPTY_PHRASES = new RegExp([...EMPTY_CHINESE_WORDS].sort((a, b) => b.length - a.length).join('|'), 'g')
/** The dictionary likes to glue this particle to the word before it. */
const PARTICLE = /(?<!目)的/g
let segmenter: Intl.Segmenter | undefined

function chineseKeywords(run: string): string[] {
  segmenter ??= new Intl.Segmenter('zh', { granularity: 'word' })
  const telling = run.replace(EMPTY_PHRASES, ' ').replace(PARTICLE, ' ')
  const pieces = Array.from(segmenter.segment(telling), ({ segment }) => segment)
  return pieces.filter((piece) => piece.trim() && ![...piece].every((one) => EMPTY_CHARACTERS.has(one)))
}

/** The words of a plain text that say what it is about, as a person would write them. Slower than `wordsOf`. */
export function keywordsOf(text: string): string[] {
  const keywords = [...runsOf(text)].flatMap(([run, unspaced]) =>
    unspaced ? chineseKeywords(run) : isTelling(run) ? [run] : [],
  )
  return [...new Set(keywords)]
}

/** The words of the index by which a keyword is found. */
export function wordsOfKeyword(keyword: string): string[] {
  const words = [...wordsOf(keyword)]
  return words.length > 1 ? words.filter((word) => !isCharacter(word)) : words
}
