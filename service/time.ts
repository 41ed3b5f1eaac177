/** Minutes east of UTC of an offset such as "8:0", "5:30" or "-3:30", or null for another text. */
export function offsetOfTz(tz: string): number | null {
  const [, sign, hours, minutes] = /^(-?)(\d{1,2}):(\d{1,2})$/.exec(tz) ?? []
  if (hours === undefined) return null
  const offset = Number(hours) * 60 + Number(minutes)
  return sign ? -offset : offset
}

/** The moment at which a wall clock showed this text, in Unix seconds, or null for another text. */
export function momentOf(text: string, utcOffset: number): number | null {
  if (!/^\d{4}-\d\d-\d\d( \d\d:\d\d(:\d\d)?)?$/.test(text)) return null
  const moment = Date.parse(text.length === 10 ? `${text}T00:00:00Z` : `${text.replace(' ', 'T')}Z`)
  return Number.isNaN(moment) ? null : moment / 1000 - utcOffset * 60
}
