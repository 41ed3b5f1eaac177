import { RawAnswer } from './answers'

export interface StreamEvent {
  /** Sent as the event's id. */
  number?: number
  event?: string
  /** A text goes as it is, anything else as JSON. */
  data: unknown
}

/** Answers with events as they come. `shape` gives each the form that the client expects. */
export function eventStream<Item extends StreamEvent>(
  items: AsyncIterable<Item> | Iterable<Item>,
  shape: (item: Item) => StreamEvent = (item) => item,
): RawAnswer {
  async function* body() {
    // A comment, so that the reader has the headers before the first event.
    yield Buffer.from(':\n\n')
    for await (const item of items) yield Buffer.from(writeEvent(shape(item)))
  }
  const headers = { 'content-type': 'text/event-stream; charset=utf-8', 'cache-control': 'no-store' }
  return new RawAnswer({ status: 200, headers, body: body() })
}

function writeEvent({ number, event, data }: StreamEvent): string {
  const text = typeof data === 'string' ? data : JSON.stringify(data ?? null)
  const lines = text.split(/\r\n|\r|\n/).map((line) => `data: ${line}`)
  if (event) lines.unshift(`event: ${event}`)
  if (number !== undefined) lines.unshift(`id: ${number}`)
  return `${lines.join('\n')}\n\n`
}
