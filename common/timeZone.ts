export function isTimeZone(name: string): boolean {
  try {
    return Boolean(new Intl.DateTimeFormat('en', { timeZone: name }))
  } catch {
    return false
  }
}

/**
 * The variable TZ may hold what only the C library reads: ":/etc/localtime" for the system's own zone, "CST-8" for eight
 * hours ahead of UTC. The web view then shows every time in UTC, and Node.js names a zone that it doesn't know, or none.
 * So a program begins with this: it says the same to itself, and to all that it starts, by a name that they know.
 */
export function nameTimeZone(): void {
  const { TZ } = process.env
  const { timeZone } = new Intl.DateTimeFormat().resolvedOptions()
  // Node.js 24 calls three hours behind UTC "+03:00", which says the opposite.
  const isNamed = timeZone && !/^[+-]/.test(timeZone) && isTimeZone(timeZone)
  if (TZ === undefined || isNamed) return
  const hours = new Date().getTimezoneOffset() / 60
  if (/^:?\//.test(TZ)) delete process.env.TZ
  else process.env.TZ = `Etc/GMT${hours < 0 ? '' : '+'}${hours}`
}
