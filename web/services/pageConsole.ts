import type { ConsoleMethod } from '@common/host/messages'

const METHODS: readonly ConsoleMethod[] = ['log', 'info', 'warn', 'error', 'time', 'timeEnd', 'timeLog']

/** Hears all that the page writes to its console, and the errors that nobody caught, as text. */
export function listenToConsole(listener: (method: ConsoleMethod, values: string[]) => void): void {
  let isTelling = false
  /** What the listener itself writes is not told to it: that would never end. */
  function tell(method: ConsoleMethod, values: readonly unknown[]) {
    if (isTelling) return
    isTelling = true
    try {
      listener(method, values.map(textOf))
    } finally {
      isTelling = false
    }
  }
  for (const method of METHODS) {
    const original = console[method].bind(console) as (...values: unknown[]) => void
    console[method] = (...values: unknown[]) => {
      original(...values)
      tell(method, values)
    }
  }
  window.addEventListener('error', (event) => tell('error', [event.error ?? event.message]))
  window.addEventListener('unhandledrejection', (event) => tell('error', [event.reason]))
}

function textOf(value: unknown): string {
  if (value instanceof Error) return `${value}\n${value.stack ?? ''}`
  if (typeof value !== 'object') return String(value)
  try {
    return JSON.stringify(value)
  } catch {
    return String(value)
  }
}
