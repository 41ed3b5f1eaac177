import { shallowReactive } from 'vue'
import { maskSecrets } from '@common/secrets'
import { listenToConsole } from '@web/services'

const MOST_LINES = 500

/** What the page has written to its console since this was first needed, the newest last. */
export const consoleLines = shallowReactive<{ number: number; method: string; text: string }[]>([])

let count = 0
listenToConsole((method, values) => {
  const line = { number: ++count, method, text: maskSecrets(values.join(' ')) }
  // Whoever logs may be in the middle of drawing, and must not come to depend on the lines.
  queueMicrotask(() => consoleLines.push(line) > MOST_LINES && consoleLines.shift())
})
