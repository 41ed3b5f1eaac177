import { collation } from '@common/collation'
import { isSameOrDescendantTag, movedTagPath, stripTagWhitespace, validateTagPath } from '../tagPath'

/** A place that a tag could move to: below another tag, or to the top, whose path is empty. */
export interface ParentRow {
  key: string
  parent: string
  kind: 'top' | 'tag' | 'new'
  isPinned: boolean
  /** Why it cannot be chosen: the tag is there already, it is the tag itself, or no tag can have that name. */
  refusal: 'same' | 'self' | 'invalid' | null
}

export interface MovingTag {
  tagName: string
  currentParent: string
  candidates: readonly string[]
  pinnedNames: readonly string[]
}

const inChinese = collation('zh-Hans-CN')

/** What the user typed as a path: " #x / y" means "x/y". */
const parentInQuery = (query: string): string => stripTagWhitespace(query.trim().replace(/^#/, ''))

export function faultInQuery(query: string): 'empty' | 'hash' | null {
  const path = parentInQuery(query)
  return path ? validateTagPath(path) : null
}

const isItselfOrBelow = (parent: string, tagName: string) =>
  isSameOrDescendantTag(stripTagWhitespace(parent), stripTagWhitespace(tagName))

function refusalOf(parent: string, { tagName, currentParent }: MovingTag): ParentRow['refusal'] {
  if (validateTagPath(movedTagPath(tagName, parent))) return 'invalid'
  if (parent === currentParent) return 'same'
  return isItselfOrBelow(parent, tagName) ? 'self' : null
}

/** Pinned tags first, each part by name. */
export function sortedCandidates({
  candidates,
  pinnedNames,
}: Pick<MovingTag, 'candidates' | 'pinnedNames'>): string[] {
  const pinned = new Set(pinnedNames)
  return [...candidates].sort((a, b) => Number(pinned.has(b)) - Number(pinned.has(a)) || inChinese(a, b))
}

/** The places that the query leaves, and the new parent that it may name. `sorted` holds the candidates. */
export function parentRows(
  moving: MovingTag,
  sorted: readonly string[],
  query: string,
  topLabel: string,
): ParentRow[] {
  const wanted = parentInQuery(query)
  const words = wanted.toLowerCase()
  const pinned = new Set(moving.pinnedNames)
  const row = (kind: ParentRow['kind'], key: string, parent: string): ParentRow => ({
    key,
    parent,
    kind,
    isPinned: pinned.has(parent),
    refusal: refusalOf(parent, moving),
  })
  const rows = sorted
    .filter((path) => path.toLowerCase().includes(words))
    .map((path) => row('tag', path, path))
  if (topLabel.toLowerCase().includes(words)) rows.unshift(row('top', '__top__', ''))
  const isNew = wanted && !faultInQuery(query) && !sorted.includes(wanted)
  if (isNew && !isItselfOrBelow(wanted, moving.tagName)) rows.push(row('new', `__create__${wanted}`, wanted))
  return rows
}
