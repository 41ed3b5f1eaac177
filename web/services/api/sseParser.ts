import type { SseMessage } from './eventStream'

// Servers end lines in one of three ways; an empty line ends a message.
const FRAME_END = /\r\n\r\n|\n\n|\r\r/
const LINE_END = /\r\n|\n|\r/

/** Cuts the text of a stream into messages, however the network cut it into pieces. */
export function createSseParser(deliver: (message: SseMessage) => void): (text: string) => void {
  let rest = ''
  return (text) => {
    const frames = (rest + text).split(FRAME_END)
    rest = frames.pop() ?? ''
    for (const frame of frames) {
      const message = readFrame(frame)
      if (message) deliver(message)
    }
  }
}

/** Null for a frame without data: a comment that keeps the connection alive, for instance. */
function readFrame(frame: string): SseMessage | null {
  const message: SseMessage = { data: '', type: 'message', lastEventId: null }
  for (const line of frame.split(LINE_END)) {
    const colon = line.indexOf(':')
    if (colon < 1) continue
    const value = line.slice(colon + (line[colon + 1] === ' ' ? 2 : 1))
    const field = line.slice(0, colon)
    if (field === 'data') message.data = message.data ? `${message.data}\n${value}` : value
    if (field === 'event') message.type = value
    if (field === 'id') message.lastEventId = value
  }
  return message.data ? message : null
}
