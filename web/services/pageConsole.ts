import type { ConsoleMethod } from '@common/host/messages'

const METHODS: readonly ConsoleMethod[] = ['log', 'info', 'warn', 'error', 'time', 'timeEnd', 'timeLog']

/** Hears all that the page writes to its console, and the errors that nobody caught, as text. */
export function listenToConsole(listener: (method: ConsoleMethod, values: string[]) => void): void {
  for (const method of METHODS) {
    const original = console[method].bind(console) as (...values: unknown[]) => void
    console[method] = (...values: unknown[]) => {
      original(...values)
      listener(method, values.map(textOf))
    }
  }
  window.addEventListener('error', (event) => listener('error', [textOf(event.error ?? event.message)]))
  window.addEventListener('unhandledrejection', (event) => listener('error', [textOf(event.reason)]))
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
