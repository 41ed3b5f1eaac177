import type { Backend } from '../backend'

/**
 * Does whatever of one subject has fallen due by `backend.now()`, and notes in the database that it did. It is called
 * at every start, every few seconds, and when a test moves the clock: mostly it finds nothing to do.
 */
export type DueWork = (backend: Backend) => void

const CHECK_EVERY_MS = 5000

export function runWhatIsDue(backend: Backend, subjects: readonly DueWork[]): void {
  for (const run of subjects) {
    try {
      run(backend)
    } catch (error) {
      console.error('Work that was due failed:', error)
    }
  }
}

/** Answers a function that ends the watch. */
export function watchWhatIsDue(backend: Backend, subjects: readonly DueWork[]): () => void {
  runWhatIsDue(backend, subjects)
  // Looking again and again, unlike one long timer, is right after the machine has slept.
  const timer = setInterval(() => runWhatIsDue(backend, subjects), CHECK_EVERY_MS).unref()
  return () => clearInterval(timer)
}
