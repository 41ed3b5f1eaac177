/**
 * Lets the client run once for each data folder. The first start listens on a socket that the system
 * removes with the process, so a crash leaves nothing behind; a second one hands over its links and ends.
 */
import { createHash } from 'node:crypto'
import { createConnection, createServer, type Server } from 'node:net'
import { parseJson } from '@common/checks'
import { UntilReady } from './untilReady'

export const isOwnLink = (value: unknown): value is string =>
  typeof value === 'string' && value.startsWith('kovra://')

/** A link is short: whoever sends more is no second start of ours. */
const MAX_MESSAGE_LENGTH = 64 * 1024

/** An abstract socket: Linux removes it with the process that holds it. */
const socketAddress = (userDataFolder: string): string =>
  `\0kovra-${createHash('sha256').update(userDataFolder).digest('hex').slice(0, 24)}`

export interface Instance {
  /** Called with the links of each later start, none when the user just opened the client again. */
  onSecondStart(listener: (links: readonly string[]) => void): void
  /** Lets another start take over: a restart needs the place to be free. */
  release(): void
}

/** Answers null when another start runs already. It has then got the links. */
export async function takeInstance(
  userDataFolder: string,
  links: readonly string[],
): Promise<Instance | null> {
  const address = socketAddress(userDataFolder)
  // A later start may come while this one still opens its desktop.
  const laterStarts = new UntilReady<readonly string[]>()
  const server = createServer((socket) => {
    let text = ''
    socket.setEncoding('utf8')
    socket.on('data', (part: string) => {
      text += part
      if (text.length > MAX_MESSAGE_LENGTH) socket.destroy()
    })
    socket.on('end', () => laterStarts.deliver(parseLinks(text)))
    socket.on('error', () => socket.destroy())
  })
  if (await listen(server, address))
    return {
      onSecondStart: (run) => laterStarts.setConsumer(run),
      release: () => void server.close(),
    }
  await handOver(address, links)
  return null
}

const listen = (server: Server, address: string): Promise<boolean> =>
  new Promise((resolve, reject) => {
    server.once('error', (error: NodeJS.ErrnoException) =>
      error.code === 'EADDRINUSE' ? resolve(false) : reject(error),
    )
    server.listen(address, () => {
      // The socket alone shall not keep the process alive.
      server.unref()
      resolve(true)
    })
  })

const handOver = (address: string, links: readonly string[]): Promise<void> =>
  new Promise((resolve, reject) => {
    const socket = createConnection(address, () => socket.end(JSON.stringify(links)))
    socket.once('close', () => resolve())
    socket.once('error', reject)
  })

/** Other programs can reach the socket too: nothing but our links is taken from it. */
function parseLinks(text: string): string[] {
  const links = parseJson(text)
  return Array.isArray(links) ? links.filter(isOwnLink) : []
}
