import { isRecord, isText, parseJson } from '@common/checks'
import type { InsightDelta, InsightStreamChunk } from '@common/insight/records'
import { ApiClient, type EventStream, type SseMessage } from '@web/services'

/** A stream that was cut is opened again so often in a row, unless it brings something new. */
const MOST_ATTEMPTS = 4
const RETRY_MS = 1000

export type TaskEvent =
  | { kind: 'delta'; chatId?: string; delta: InsightDelta }
  | { kind: 'done' }
  /** The service ended it, or won't tell of it. */
  | { kind: 'error'; message: string }
  /** The task may well go on, but it can't be heard any more. */
  | { kind: 'lost' }

export interface TaskStream {
  /** Reads on for as long as the connection holds, and no longer opens it again. */
  detach(): void
  close(): void
}

/** Null for a message that says nothing readable. */
function eventOf({ type, data }: SseMessage): TaskEvent | null {
  const record = parseJson(data)
  if (type === 'error') {
    const message = isRecord(record) ? record.message : data
    return { kind: 'error', message: isText(message) ? message : '' }
  }
  if (data === '[DONE]') return { kind: 'done' }
  if (!isRecord(record)) return null
  const { id, choices } = record as InsightStreamChunk
  return { kind: 'delta', chatId: id, delta: choices?.[0]?.delta ?? {} }
}

/**
 * Tells each event of a task once, and ends with one that is no "delta". The service sends a task from its start
 * to every reader, so after a cut the messages that were heard already are skipped.
 */
export function readTaskStream(address: string, tell: (event: TaskEvent) => void): TaskStream {
  let stream: EventStream
  let retry: ReturnType<typeof setTimeout> | undefined
  let heard = 0
  let attempts = 0
  let isDetached = false

  function close() {
    clearTimeout(retry)
    stream.close()
  }

  function open() {
    let received = 0
    attempts++
    stream = ApiClient.createInsightTaskEventSource(address)
    stream.onmessage = (message) => {
      const event = eventOf(message)
      if (event && event.kind !== 'delta') close()
      else if (++received <= heard) return
      heard = received
      attempts = 0
      if (event) tell(event)
    }
    stream.onerror = ({ code, status, message }) => {
      close()
      if (code !== undefined || status !== undefined) tell({ kind: 'error', message })
      else if (isDetached || attempts >= MOST_ATTEMPTS) tell({ kind: 'lost' })
      else retry = setTimeout(open, RETRY_MS)
    }
  }

  open()
  return {
    close,
    detach() {
      isDetached = true
      clearTimeout(retry)
    },
  }
}
