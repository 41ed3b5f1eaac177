import type { Clock } from './environment'

export const wait = (clock: Clock, duration: number): Promise<void> =>
  new Promise((resolve) => clock.setTimeout(resolve, duration))

/** Settles when one of the promises has ended, well or badly, or when the time is up. */
export function endOrTimeout(clock: Clock, promise: Promise<unknown>, longest: number): Promise<void> {
  return new Promise((resolve) => {
    const timer = clock.setTimeout(resolve, longest)
    const end = () => {
      clock.clearTimeout(timer)
      resolve()
    }
    promise.then(end, end)
  })
}

/** Runs again and again until the function that it answers is called. */
export function repeat(clock: Clock, interval: number, run: () => void): () => void {
  const next = () =>
    clock.setTimeout(() => {
      timer = next()
      run()
    }, interval)
  let timer = next()
  return () => clock.clearTimeout(timer)
}
