import { afterEach, beforeEach, vi } from 'vitest'
import { openClient, type TestClientOptions } from './openClient'

/** For a file of tests in which time passes only by `pass`. */
export function useSimulatedTime(): void {
  beforeEach(() => {
    vi.spyOn(console, 'log').mockReturnValue()
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
  })
  afterEach(() => void vi.useRealTimers())
}

export const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms)

/** A client whose user has just signed in. */
export async function openSignedIn(options: TestClientOptions = {}) {
  const client = await openClient(options)
  const main = client.desktop.window('main')
  main.command('appUser', { id: 7 })
  return { ...client, main }
}
