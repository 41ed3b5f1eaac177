/** A count as people read it: "1,234", and from 100,000 on "123.5k". */
export function formatCount(count: number | null | undefined): string {
  if (!count) return '0'
  if (count > 100_000) return `${(count / 1000).toFixed(1)}k`
  return String(count).replace(/\B(?=(\d{3}){1,7}$)/g, ',')
}

/** The value, or the bound that it passes. Where the bounds cross, the lower one holds. */
export const clamp = (value: number, least: number, most: number): number =>
  Math.max(least, Math.min(value, most))

/** Whole percents; 0 of nothing. */
export const percentageOf = (done: number, total: number): number =>
  total > 0 ? clamp(Math.round((done / total) * 100), 0, 100) : 0

/** A part of a date or a time: "07". */
export const twoDigits = (part: number | string): string => String(part).padStart(2, '0')
