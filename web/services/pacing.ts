/** For long work: it leaves room for the user, and for others who ask the service. */
export const sleep = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms))

const LONGEST_STRETCH_MS = 30

let lastBreath = 0

/** Lets the page draw and answer. Await it in every long loop: it costs nothing until it is time. */
export async function breathe(): Promise<void> {
  if (performance.now() - lastBreath < LONGEST_STRETCH_MS) return
  // A timer would wait a second while the window is hidden.
  const { port1, port2 } = new MessageChannel()
  await new Promise((resolve) => {
    port1.onmessage = resolve
    port2.postMessage(null)
  })
  port1.close()
  lastBreath = performance.now()
}

/** `acquire` waits until fewer than `limit` were granted in the last `windowMs`. */
export function createSlidingWindowLimiter(limit: number, windowMs: number) {
  const grants: number[] = []
  async function acquire(): Promise<void> {
    for (;;) {
      const now = performance.now()
      while (grants.length && now - grants[0]! >= windowMs) grants.shift()
      if (grants.length < limit) return void grants.push(now)
      await sleep(grants[0]! + windowMs - now + 1)
    }
  }
  return { acquire }
}
