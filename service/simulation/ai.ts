/** What all simulated AI shares: the line that says so, the pace at which it answers, and what tests script. */
import { batchesOf } from '@common/batches'
import type { Language } from '@common/texts/define'
import simulationTexts from '@common/texts/simulation'
import type { Backend } from '../backend'
import { readDocument, writeDocument } from '../storage/documents'

/** Every answer, report and memory document holds this line. */
export const simulatedLine = (language: Language): string => simulationTexts.texts.line[language]

/** Who is answered. A running job is one. */
export interface Listener {
  backend: Backend
  account: number
  signal?: AbortSignal
}

const ANSWER_MS = 2400
const MOST_PIECES = 40

/** Waits as a model would think: this long, or as long as a test has set. Throws once the signal has aborted. */
export async function pause({ backend, account, signal }: Listener, naturalMs: number): Promise<void> {
  signal?.throwIfAborted()
  const duration = readDocument<number | null>(backend, account, 'ai-pace')?.value ?? naturalMs
  await new Promise<void>((resolve) =>
    duration > 0 ? backend.clock.setTimeout(resolve, duration) : setImmediate(resolve),
  )
  signal?.throwIfAborted()
}

/** A text piece by piece, over a few seconds. No character is cut in two. */
export async function* inPieces(
  listener: Listener,
  text: string,
  totalMs = ANSWER_MS,
): AsyncGenerator<string> {
  const characters = [...text]
  const size = Math.max(Math.ceil(characters.length / MOST_PIECES), 2)
  const count = Math.ceil(characters.length / size)
  for (const piece of batchesOf(characters, size)) {
    await pause(listener, totalMs / count)
    yield piece.join('')
  }
}

/** What a test wants in place of the next answer. A subject may read further fields of its own. */
export interface AiScript {
  /** Only this subject takes it: "agent", "insight", "memory". Any, when absent. */
  subject?: string
  /** The whole answer. */
  text?: string
  /** Sent as they are. */
  frames?: { event?: string; data: unknown }[]
  /** The answer fails with this message. */
  error?: string
  [field: string]: unknown
}

const scriptsOf = (backend: Backend, account: number) =>
  readDocument<AiScript[]>(backend, account, 'ai-scripts')?.value ?? []

export function addScript(backend: Backend, account: number, script: AiScript): void {
  writeDocument(backend, account, 'ai-scripts', [...scriptsOf(backend, account), script])
}

/** The oldest script that waits for this subject, once. Outside tests there never is one. */
export function takeScript(backend: Backend, account: number, subject: string): AiScript | null {
  const scripts = scriptsOf(backend, account)
  const index = scripts.findIndex((script) => (script.subject ?? subject) === subject)
  if (index < 0) return null
  writeDocument(backend, account, 'ai-scripts', scripts.toSpliced(index, 1))
  return scripts[index]!
}

/** Milliseconds for every pause, or null for the natural pace. */
export function setPace(backend: Backend, account: number, pace: number | null): void {
  writeDocument(backend, account, 'ai-pace', pace)
}
