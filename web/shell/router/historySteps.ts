import type { RouterHistory } from 'vue-router'

type Listener = (to: string) => void

const listenersOf = new WeakMap<RouterHistory, Set<Listener>>()

/**
 * Tells of each step that the user goes back or forth. Answers a function that ends it. The history itself never lets
 * go of whoever has listened, and with them of the whole page that they belong to: so it knows only one listener.
 */
export function onHistoryStep(history: RouterHistory, listener: Listener): () => void {
  let listeners = listenersOf.get(history)
  if (!listeners) {
    const all = (listeners = new Set<Listener>())
    listenersOf.set(history, all)
    history.listen((to) => [...all].forEach((tell) => tell(to)))
  }
  listeners.add(listener)
  return () => void listeners.delete(listener)
}
