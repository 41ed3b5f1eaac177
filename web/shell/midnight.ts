/** Runs at every local midnight, until the answered function is called. */
export function everyMidnight(run: () => void): () => void {
  let timer: ReturnType<typeof setTimeout>
  const wait = () => {
    const now = new Date()
    // By the calendar: where the clocks change, a day has 23 or 25 hours.
    const midnight = new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1)
    timer = setTimeout(() => {
      run()
      wait()
    }, midnight.getTime() - now.getTime())
  }
  wait()
  return () => clearTimeout(timer)
}
