import { environment } from '@web/services'
import { useRootStore } from '@web/store'

const ACTIVITY = ['keydown', 'mousemove', 'click', 'wheel', 'touchstart', 'input'] as const
/** Who writes in one window, or reads there, is not idle in the others. */
const ACTIVITY_CHANNEL = 'kovra-activity'
const TOLD_EVERY_MS = 1000

const LISTENING = { capture: true, passive: true }

/** Tells all windows when the user does something in this one, where that keeps the client from locking itself. */
export function shareActivity(): void {
  const others = environment.openChannel(ACTIVITY_CHANNEL)
  let told = 0
  const tell = () => {
    if (Date.now() - told < TOLD_EVERY_MS || !(Number(useRootStore().passwordCode) > 0)) return
    told = Date.now()
    others.post(null)
  }
  for (const name of ACTIVITY) window.addEventListener(name, tell, LISTENING)
}

/** Timers stand still while the computer sleeps, so the clock is read this often instead. */
const LOOK_EVERY_MS = 1000

/** Calls back once the user has done nothing for so long, sleep included. Answers a function that ends it. */
export function watchIdle(idleMs: number, onIdle: () => void): () => void {
  let lastActive = Date.now()
  const listening = new AbortController()
  const options = { ...LISTENING, signal: listening.signal }
  const others = environment.openChannel(ACTIVITY_CHANNEL)
  const timer = setInterval(look, LOOK_EVERY_MS)

  function stop() {
    listening.abort()
    clearInterval(timer)
    others.close()
  }

  function look() {
    // The clock may be set back meanwhile.
    lastActive = Math.min(lastActive, Date.now())
    if (Date.now() - lastActive < idleMs) return
    stop()
    onIdle()
  }

  // The first move after a night must lock, not begin the wait anew.
  const noteActivity = () => (look(), (lastActive = Date.now()))
  for (const name of ACTIVITY) window.addEventListener(name, noteActivity, options)
  others.listen(noteActivity)
  window.addEventListener('focus', look, options)
  document.addEventListener('visibilitychange', look, options)
  return stop
}
