import type { Stop } from './desktop'

/** Whoever listens to something, by the name of the event. */
export class Listeners<Events> {
  private readonly byName = new Map<keyof Events, Set<(event: never) => void>>()

  on<Name extends keyof Events>(name: Name, listener: (event: Events[Name]) => void): Stop {
    const listeners = this.byName.get(name) ?? new Set()
    this.byName.set(name, listeners.add(listener))
    return () => listeners.delete(listener)
  }

  /** Answers whether anybody heard it. A listener that fails does not keep it from the others. */
  tell<Name extends keyof Events>(name: Name, event: Events[Name]): boolean {
    const listeners = [...(this.byName.get(name) ?? [])]
    for (const listener of listeners)
      try {
        listener(event as never)
      } catch (error) {
        console.error(`A listener to "${String(name)}" failed:`, error)
      }
    return listeners.length > 0
  }
}
