import type { ClientEnvironment, TimerHandle } from '@web/services'

/** So old may be what somebody sees of other devices while they are there. */
const LOOK_EVERY_MS = 60_000
/** One click is many signs of presence. Those that come this soon after a look ask for no other. */
const SAME_TOUCH_MS = 5000

/**
 * Looks for news when the window gets the keys, and once a minute while somebody uses it. Who comes back later, also
 * after the computer has slept, has them with the first movement of the pointer. While nobody is there no timer runs.
 * Answers a function that ends it.
 */
export function followNews(
  { clock, window }: Pick<ClientEnvironment, 'clock' | 'window'>,
  lookForNews: () => Promise<void>,
): () => void {
  // The start of a page syncs by itself.
  let lookedAt = clock.now()
  let next: TimerHandle | null = null

  function cancel(): void {
    if (next !== null) clock.clearTimeout(next)
    next = null
  }

  function look(): void {
    cancel()
    lookedAt = clock.now()
    void lookForNews()
  }

  function onPresence(): void {
    const age = clock.now() - lookedAt
    // A clock that was set back would have us wait for hours.
    if (age >= LOOK_EVERY_MS || age < 0) look()
    else if (age > SAME_TOUCH_MS) next ??= clock.setTimeout(look, LOOK_EVERY_MS - age)
  }

  const ends = [window.listen('focus', look), window.listen('presence', onPresence), cancel]
  return () => ends.forEach((end) => end())
}
