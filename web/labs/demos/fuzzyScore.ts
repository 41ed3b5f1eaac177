/** The least number of edits by which the query becomes a part of the text, over its length: 0 is a perfect match. */
export function fuzzyScore(query: string, text: string): number {
  const edits = Array.from({ length: query.length + 1 }, (_, length) => length)
  let best = query.length
  for (let end = 0; end < text.length && best > 0; end++) {
    let diagonal = 0
    for (let length = 1; length <= query.length; length++) {
      const replaced = diagonal + (query[length - 1] === text[end] ? 0 : 1)
      diagonal = edits[length]!
      edits[length] = Math.min(replaced, diagonal + 1, edits[length - 1]! + 1)
    }
    best = Math.min(best, edits[query.length]!)
  }
  return best / query.length
}
