/** A socket through which a test speaks with the desktop program. Opened only in a program started for tests. */
import { rmSync } from 'node:fs'
import { createServer } from 'node:net'
import { createInterface } from 'node:readline'
import type { Shell } from './shellProcess'

/** Each line is one question, `{name, payload}`, and gets one line back, `{value}` or `{error}`. */
export function openTestChannel(path: string, shell: Shell): void {
  const server = createServer((socket) => {
    socket.on('error', () => socket.destroy())
    createInterface(socket).on('line', (line) => {
      shell.ask('test', JSON.parse(line)).then(
        (value) => socket.write(`${JSON.stringify({ value })}\n`),
        (error: Error) => socket.write(`${JSON.stringify({ error: error.message })}\n`),
      )
    })
  })
  // A client that has started itself anew finds the socket of the one before.
  rmSync(path, { force: true })
  server.listen(path).unref()
}
