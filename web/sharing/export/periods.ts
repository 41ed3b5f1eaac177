import { formatDateToLong } from '@common/dates'

/**
 * Parts all of time into periods of about `size` memos, the newest first. `dayCounts` has the memos by their day,
 * "YYYY-MM-DD". The periods meet and the outer ones have no end, so wrong counts leave no memo out.
 */
export function periodsOf(dayCounts: Record<string, number>, size: number): [from: number, before: number][] {
  const borders = [Infinity]
  let gathered = 0
  for (const day of Object.keys(dayCounts).sort().reverse()) {
    gathered += dayCounts[day]!
    const start = formatDateToLong(`${day} 00:00:00`)
    if (gathered < size || !(start < borders.at(-1)!)) continue
    borders.push(start)
    gathered = 0
  }
  return borders.map((before, place) => [borders[place + 1] ?? -Infinity, before])
}
