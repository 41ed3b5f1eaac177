import { onScopeDispose } from 'vue'

/** One call that waits. Starting another replaces it, and it never comes after the component has gone. */
export function useTimer() {
  let timer: ReturnType<typeof setTimeout> | undefined
  const stop = (): void => clearTimeout(timer)
  const start = (run: () => unknown, delay: number): void => {
    stop()
    timer = setTimeout(run, delay)
  }
  onScopeDispose(stop)
  return { start, stop }
}
