/** What this page changes of the perspectives reaches the service in its order, and no reading undoes it. */
let changes = 0
let last: Promise<unknown> = Promise.resolve()

/** Begins when the changes before it have ended. */
export function changeInTurn<Result>(request: () => Promise<Result>): Promise<Result> {
  changes++
  const turn = last.then(request, request)
  last = turn
  return turn
}

export const whenChangesEnded = (): Promise<void> =>
  last.then(
    () => undefined,
    () => undefined,
  )

/** Reads again what was read while something changed: the answer may be older than the change. */
export async function readBetweenChanges<Result>(read: () => Promise<Result>): Promise<Result> {
  for (;;) {
    await whenChangesEnded()
    const before = changes
    const result = await read()
    if (changes === before) return result
  }
}
