/** The order of tags by name. Accounts keep the order with which they began. */
import { collation } from '@common/collation'
import type { DataContext } from '../context'

type Compare = (a: string, b: string) => number

/** Accounts made from this day on sort by the kind of the first character. */
const CHARACTER_CLASSES_SINCE = new Date(2025, 4, 13).getTime()

const isHan = (character: string) => character >= '\u4E00' && character <= '\u9FA5'

/** Empty, digit, ASCII letter, sign, and all else: Chinese, spaces and the underscore. */
function characterClass(name: string): number {
  const first = name.charAt(0)
  if (!first) return 0
  if (/\d/.test(first)) return 1
  if (/[A-Za-z]/.test(first)) return 2
  return /[_\s]/.test(first) || isHan(first) ? 4 : 3
}

/** Signs, digits, capitals, small letters, Chinese. */
function characterWeight(name: string): number {
  const first = name.charAt(0)
  if (/\d/.test(first)) return 10
  if (/[A-Z]/.test(first)) return 100
  if (/[a-z]/.test(first)) return 1000
  return isHan(first) ? 10000 : 0
}

const baseLetters = collation('zh-CN', { sensitivity: 'base' })
const pinyin = collation('zh')
const systemOrder = collation()

const byCharacterClass: Compare = (a, b) => characterClass(a) - characterClass(b) || baseLetters(a, b)

const byCharacterWeight: Compare = (a, b) => {
  // An empty name stands first; with signs of weight 0 it would not.
  if (!a || !b) return Number(!!a) - Number(!!b)
  return characterWeight(a) - characterWeight(b) || (isHan(a.charAt(0)) ? pinyin : systemOrder)(a, b)
}

function orderOfUser({ services }: DataContext): Compare {
  const user = services.page.user()
  if (!user) return byCharacterWeight
  const created = user.created_at ? Date.parse(user.created_at.replace(' ', 'T')) : Infinity
  return created > CHARACTER_CLASSES_SINCE ? byCharacterClass : byCharacterWeight
}

/**
 * Sorts tags in place. With an order that the user chose, the tags in it follow it, behind those that are
 * not in it.
 */
export function sortTags<Named extends { name: string }>(
  context: DataContext,
  tags: Named[],
  chosenOrder: readonly string[] = [],
): Named[] {
  const places = new Map(chosenOrder.map((name, place) => [name, place]))
  const compare = orderOfUser(context)
  return tags.sort((a, b) => {
    const placeA = places.get(a.name) ?? -1
    const placeB = places.get(b.name) ?? -1
    return placeA < 0 && placeB < 0 ? compare(a.name, b.name) : placeA - placeB
  })
}

/** The order with a tag and those below it renamed; null when none of them stands in it. */
export function renamedInOrder(order: readonly string[], from: string, to: string): string[] | null {
  const isMoved = (path: string) => `${path}/`.startsWith(`${from}/`)
  if (!order.some(isMoved)) return null
  // After a merge one path would stand there twice.
  return [...new Set(order.map((path) => (isMoved(path) ? to + path.slice(from.length) : path)))]
}
