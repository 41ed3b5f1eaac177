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

function changeBetween(before: readonly string[], after: readonly string[]): Change {
  const shorter = Math.min(before.length, after.length)
  let from = 0
  while (from < shorter && before[from] === after[from]) from++
  let same = 0
  while (same < shorter - from && before.at(-1 - same) === after.at(-1 - same)) same++
  return { from, to: before.length - same, signs: after.slice(from, after.length - same) }
}

/** Whether both changes can stand: each has a place of its own, or both only add something there. */
function areApart(one: Change, other: Change): boolean {
  if (one.to < other.from || other.to < one.from) return true
  const places = new Set([one.from, one.to, other.from, other.to])
  const [words, others] = [one, other].map(({ signs }) =>
    signs.filter((sign) => !sign.startsWith('<')).join(''),
  )
  // What goes on with the same words is no other change.
  return places.size === 1 && !words!.startsWith(others!) && !others!.startsWith(words!)
}
