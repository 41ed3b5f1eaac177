/** A count as people read it: "1,234", and from 100,000 on "123.5k". */
export function formatCount(count: number | null | undefined): string {
  if (!count) return '0'
  if (count > 100_000) return `${(count / 1000).toFixed(1)}k`
  return String(count).replace(/\B(?=(\d{3})+$)/g, ',')
}
