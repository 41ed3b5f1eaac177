/*
 * Turns each call into a numbered message to a worker; the promise it returned waits in `pending`
 * until a message with that number comes back. Posting and terminating both hang on the worker's
 * import, so calls made before it has loaded go out afterwards, in their order. A failed import or
 * a worker error rejects whatever still waits, then calls `onEnd`.
 */
import type { Log } from '@web/services'
import type { MemoSearch } from './memoSearchEngine'
import type { SearchAnswer, SearchRequest } from './messages'

type Pending = { resolve: (result: unknown) => void; reject: (error: Error) => void }

export interface RunningSearch extends MemoSearch {
  close(): void
}

/** Speaks with the worker, which loads meanwhile. `onEnd` hears that it failed; all that was asked of it fails too. */
export function startSearchWorker(log: Log, onEnd: () => void): RunningSearch {
  const loading = import('./searchWorker?worker&inline').then(({ default: SearchWorker }) => {
    const worker = new SearchWorker()
    worker.onmessage = onMessage
    worker.onerror = (event) => fail(event.message)
    return worker
  })
  loading.catch((error: unknown) => fail(String(error)))
  // The empty handler is for a failed import, which the `catch` above reports already; without it
  // each step would add an unhandled rejection.
  const withWorker = (step: (worker: Worker) => void) => void loading.then(step, () => undefined)
  const pending = new Map<number, Pending>()
  let lastId = 0

  function end(reason: string) {
    withWorker((worker) => worker.terminate())
    for (const { reject } of pending.values()) reject(new Error(reason))
    pending.clear()
  }
  function onMessage({ data }: MessageEvent<SearchAnswer>) {
    const waiting = pending.get(data.id)
    pending.delete(data.id)
    if ('result' in data) waiting?.resolve(data.result)
    else {
      log.error('Error from search worker:', data.error.stack ?? data.error.message)
      waiting?.reject(new Error(data.error.message))
    }
  }
  function fail(message: string) {
    log.error('An error occurred in the search worker:', message)
    // Waiting calls are rejected before `onEnd`, through which the manager closes this search and
    // so runs `end` again, by then with nothing pending.
    end('Worker terminated unexpectedly.')
    onEnd()
  }

  const ask =
    <Name extends keyof MemoSearch>(name: Name) =>
    (...parameters: Parameters<MemoSearch[Name]>) =>
      new Promise<unknown>((resolve, reject) => {
        pending.set(++lastId, { resolve, reject })
        const request = { id: lastId, name, parameters } as SearchRequest
        withWorker((worker) => worker.postMessage(request))
      }) as ReturnType<MemoSearch[Name]>
  return {
    ensureInitialized: ask('ensureInitialized'),
    refresh: ask('refresh'),
    find: ask('find'),
    findAlike: ask('findAlike'),
    summarise: ask('summarise'),
    breakDown: ask('breakDown'),
    close: () => end('The search was closed.'),
  }
}
