const ACTIVITY = ['keydown', 'mousemove', 'click', 'wheel', 'touchstart', 'input'] as const
/** Timers stand still while the computer sleeps, so the clock is read this often instead. */
const LOOK_EVERY_MS = 1000

/** Calls back once the user has done nothing for so long, sleep included. Answers a function that ends it. */
export function watchIdle(idleMs: number, onIdle: () => void): () => void {
  let lastActive = Date.now()
  const listening = new AbortController()
  const options = { capture: true, passive: true, signal: listening.signal }
  const timer = setInterval(look, LOOK_EVERY_MS)

  function stop() {
    listening.abort()
    clearInterval(timer)
  }

  function look() {
    if (Date.now() - lastActive < idleMs) return
    stop()
    onIdle()
  }

  // The first move after a night must lock, not begin the wait anew.
  for (const name of ACTIVITY)
    window.addEventListener(name, () => (look(), (lastActive = Date.now())), options)
  window.addEventListener('focus', look, options)
  document.addEventListener('visibilitychange', look, options)
  return stop
}
