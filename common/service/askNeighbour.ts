/**
 * What a program at a port of this machine answers; null where it says nothing in time. Unlike the timer of
 * `AbortSignal.timeout`, this one keeps Node running when a stranger hangs up without an answer.
 */
export async function askNeighbour(address: string, milliseconds: number): Promise<string | null> {
  const waiting = new AbortController()
  const timer = setTimeout(() => waiting.abort(), milliseconds)
  try {
    return await (await fetch(address, { signal: waiting.signal })).text()
  } catch {
    return null
  } finally {
    clearTimeout(timer)
  }
}
