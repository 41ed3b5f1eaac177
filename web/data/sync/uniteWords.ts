import { textOf, withoutMarkup } from '@common/memos/markup'

/**
 * Brings together what two sides wrote on from one text: both stand in the answer, each in its own place. Null where they
 * have changed the same words. All of it is HTML.
 */
export function uniteWords(base: string, ours: string, theirs: string): string | null {
  if (ours === base) return theirs
  if (theirs === base) return ours
  const signs = signsOf(base)
  const own = changeBetween(signs, signsOf(ours))
  const other = changeBetween(signs, signsOf(theirs))
  if (!areApart(own, other)) return null
  const [first, second] = own.from < other.from ? [own, other] : [other, own]
  return [
    ...signs.slice(0, first.from),
    ...first.signs,
    ...signs.slice(first.to, second.from),
    ...second.signs,
    ...signs.slice(second.to),
  ].join('')
}

/** What was replaced in a text: places in it, and what stands there now. */
interface Change {
  from: number
  to: number
  signs: readonly string[]
}

const WORDS = new Intl.Segmenter(undefined, { granularity: 'word' })

/** Words, what stands between them, and whole pieces of markup. Half a word that changed would make another word. */
const signsOf = (html: string): string[] =>
  html
    .split(/(?=<)|(?<=>)/)
    .flatMap((part) =>
      part.startsWith('<') ? part : Array.from(WORDS.segment(part), ({ segment }) => segment),
    )

/** Markup that a line or a piece of one begins with. */
const BEGINNING = /^<(?!br)\w/

function changeBetween(before: readonly string[], after: readonly string[]): Change {
  const shorter = Math.min(before.length, after.length)
  let from = 0
  while (from < shorter && before[from] === after[from]) from++
  let same = 0
  while (same < shorter - from && before.at(-1 - same) === after.at(-1 - same)) same++
  // A new line before another one begins where that one began, and not behind the markup that both begin with.
  while (BEGINNING.test(before[from - 1] ?? '') && before.at(-1 - same) === after.at(-1 - same)) {
    from--
    same++
  }
  return { from, to: before.length - same, signs: after.slice(from, after.length - same) }
}

/** Whether both changes can stand: each has a place of its own, or both only add something there. */
function areApart(own: Change, other: Change): boolean {
  if (own.to < other.from || other.to < own.from) return true
  if (new Set([own.from, own.to, other.from, other.to]).size > 1) return false
  const [html, otherHtml] = [own.signs.join(''), other.signs.join('')]
  const [words, otherWords] = [withoutMarkup(html), withoutMarkup(otherHtml)]
  // What goes on with the same words is no other change.
  if (words.startsWith(otherWords) || otherWords.startsWith(words)) return false
  return PARTED.test(textOf(`${otherHtml}${JOINT}${html}`))
}

/** Stands where the words of both sides meet. */
const JOINT = '\uE000'
/**
 * They must not become one word there. Nor may ":30" go on behind other words than the "3" it was written to. Chinese,
 * Japanese and emojis need no blanks.
 */
const PARTED = /[\s\u2E80-\uABFF\uD800-\uFFFC]\uE000|\uE000[\s,;.!?\u2E80-\uABFF\uD800-\uFFFC]/
