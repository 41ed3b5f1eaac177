/** Lets the rows of a list glide to their new places when something comes or goes between them. */
import { animate } from '@web/services'

type Places = ReadonlyMap<Element, number>

/** Where the rows stand in the window. */
export const placesOfRows = (column: Element | null): Places =>
  new Map([...(column?.children ?? [])].map((row) => [row, row.getBoundingClientRect().top]))

/**
 * How far the row moved that moved least. The others did so because of what came or went between. Where there is one that
 * is not to move, it alone counts.
 */
export function leastMove(before: Places, now: Places, held?: Element | null): number {
  if (held && before.has(held) && now.has(held)) return now.get(held)! - before.get(held)!
  const moves = [...now].flatMap(([row, top]) => (before.has(row) ? [top - before.get(row)!] : []))
  return moves.reduce((least, move) => (Math.abs(move) < Math.abs(least) ? move : least), moves[0] ?? 0)
}

export function glide(before: Places, now: Places): void {
  const [first] = now.keys()
  // Time variables are 0 for those who want no motion.
  const duration = first && parseFloat(getComputedStyle(first).getPropertyValue('--motion-fold'))
  // Another list altogether is simply there.
  if (!duration || !first.animate || ![...now.keys()].some((row) => before.has(row))) return
  for (const [row, top] of now) {
    const distance = before.has(row) ? before.get(row)! - top : null
    if (distance === 0 || Math.abs(distance ?? 0) > window.innerHeight) continue
    const from = distance === null ? { opacity: 0 } : { transform: `translateY(${distance}px)` }
    void animate(row, [from, {}], { duration, easing: 'cubic-bezier(0.2, 0, 0, 1)' })
  }
}
