/**
 * Lines to and from the host, over two pipes of their own: web processes and programs opened for the
 * user inherit standard output and may write there.
 */
import Gio from 'gi://Gio'
import GLib from 'gi://GLib'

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

export function openHostPipe({ onLine, onEnd }: { onLine: (line: string) => void; onEnd: () => void }) {
  const { InputStream, OutputStream } = unixStreams()
  const input = new Gio.DataInputStream({
    base_stream: new InputStream({ fd: FROM_HOST, close_fd: false }),
    buffer_size: 65536,
  })
  const output = new OutputStream({ fd: TO_HOST, close_fd: false })
  const decoder = new TextDecoder()
  const encoder = new TextEncoder()

  const readNext = () =>
    input.read_line_async(GLib.PRIORITY_DEFAULT, null, (_stream, result) => {
      const [bytes] = input.read_line_finish(result)
      if (!bytes) return onEnd()
      // The next read starts first: handling the line may take a while, and may fail.
      readNext()
      onLine(decoder.decode(bytes))
    })
  readNext()

  const waiting: GLib.Bytes[] = []
  let isWriting = false
  const writeNext = () => {
    const bytes = waiting.shift()
    isWriting = bytes !== undefined
    if (!bytes) return
    // Not write_all_async: it sends memory that the collector has already freed.
    output.write_bytes_async(bytes, GLib.PRIORITY_DEFAULT, null, (_stream, result) => {
      const written = output.write_bytes_finish(result)
      const size = bytes.get_size()
      if (written < size) waiting.unshift(bytes.new_from_bytes(written, size - written))
      writeNext()
    })
  }

  return (line: string) => {
    waiting.push(new GLib.Bytes(encoder.encode(`${line}\n`)))
    if (!isWriting) writeNext()
  }
}
