/**
 * Lines to and from the host, over two pipes of their own: web processes and programs opened for the
 * user inherit standard output and may write there.
 */
import Gio from 'gi://Gio'
import GLib from 'gi://GLib'
import System from 'system'

interface UnixStreams {
  InputStream: typeof Gio.UnixInputStream
  OutputStream: typeof Gio.UnixOutputStream
}

/** Newer versions have a namespace for these, and complain about their old names at every start. */
function unixStreams(): UnixStreams {
  try {
    return (imports.gi as unknown as { GioUnix: UnixStreams }).GioUnix
  } catch {
    return { InputStream: Gio.UnixInputStream, OutputStream: Gio.UnixOutputStream }
  }
}

const FROM_HOST = 3
const TO_HOST = 4

const PIECE_BYTES = 64 * 1024

/**
 * Left to itself, GJS before 1.82 collects garbage in steps, and throws away every callback that comes between two of
 * them: the next line would never be read or written, and a click never heard. It begins to do so once much memory has
 * passed. So all garbage goes at once, and long before that.
 */
const MOST_GARBAGE_BYTES = 2 * 1024 * 1024

export function openHostPipe({ onLine, onEnd }: { onLine: (line: string) => void; onEnd: () => void }) {
  const { InputStream, OutputStream } = unixStreams()
  const input = new Gio.DataInputStream({
    base_stream: new InputStream({ fd: FROM_HOST, close_fd: false }),
    buffer_size: 65536,
  })
  const output = new OutputStream({ fd: TO_HOST, close_fd: false })
  const decoder = new TextDecoder()
  const encoder = new TextEncoder()

  let passedBytes = 0
  /** Must be called in the turn in which these bytes were used: the next one may be too late. */
  const countGarbage = (bytes: number) => {
    passedBytes += bytes
    if (passedBytes < MOST_GARBAGE_BYTES) return
    passedBytes = 0
    System.gc()
  }

  const readNext = () =>
    input.read_line_async(GLib.PRIORITY_DEFAULT, null, (_stream, result) => {
      const [bytes] = input.read_line_finish(result)
      if (!bytes) return onEnd()
      // The next read starts first: handling the line may take a while, and may fail.
      readNext()
      const { length } = bytes
      try {
        onLine(decoder.decode(bytes))
      } finally {
        countGarbage(length)
      }
    })
  readNext()

  const waiting: Uint8Array[] = []
  let isWriting = false
  const writeNext = () => {
    const [line] = waiting
    isWriting = line !== undefined
    if (!line) return
    // A copy of each piece. Neither write_all_async nor a part of larger bytes will do: the first sends memory that the
    // collector has already freed, and the second is never freed.
    const piece = new GLib.Bytes(line.subarray(0, PIECE_BYTES))
    output.write_bytes_async(piece, GLib.PRIORITY_DEFAULT, null, (_stream, result) => {
      const written = output.write_bytes_finish(result)
      if (written < line.length) waiting[0] = line.subarray(written)
      else waiting.shift()
      writeNext()
    })
  }

  return (line: string) => {
    const bytes = encoder.encode(`${line}\n`)
    waiting.push(bytes)
    if (!isWriting) writeNext()
    countGarbage(bytes.length)
  }
}
