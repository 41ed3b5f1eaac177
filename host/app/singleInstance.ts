/**
 * Lets the client run once for each data folder. The first start listens on a socket file in a folder that is the
 * user's alone, so nobody else can take the place or hear a link; a second one hands over its links and ends.
 */
import { existsSync } from 'node:fs'
import { createConnection, type Socket } from 'node:net'
import { join } from 'node:path'
import { parseJson } from '@common/checks'
import { openPlace, takePlace } from '@common/place.mjs'
import { lockedIn, userDataFolder } from '@common/userDataFolder'
import { folderNames } from '../folders'
import { UntilReady } from './untilReady'

export const isOwnLink = (value: unknown): value is string =>
  typeof value === 'string' && value.startsWith('kovra://')

/** A link is short: whoever sends more is no second start of ours. */
const MAX_MESSAGE_LENGTH = 64 * 1024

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
  // A later start may come while this one still opens its desktop.
  const laterStarts = new UntilReady<readonly string[]>()
  const welcome = (socket: Socket) => {
    let text = ''
    socket.setEncoding('utf8')
    socket.on('data', (part: string) => {
      text += part
      if (text.length > MAX_MESSAGE_LENGTH) socket.destroy()
    })
    socket.on('end', () => laterStarts.deliver(parseLinks(text)))
    socket.on('error', () => socket.destroy())
  }
  const place = await takePlace(join(userDataFolder, folderNames.instance), {
    welcome,
    knock: (address) => handOver(address, links),
  })
  return place && { onSecondStart: (run) => laterStarts.setConsumer(run), release: place.release }
}

/**
 * For the launcher: answers whether a client runs already, which then comes forward with the links. Nothing may be
 * installed or built under it.
 */
export async function bringForward(
  links: readonly string[],
  dataFolder = userDataFolder(),
): Promise<boolean> {
  const folder = join(dataFolder, folderNames.instance)
  if (!existsSync(folder)) return false
  const place = openPlace(folder)
  return handOver(place.address, links).finally(place.close)
}

/** For the launcher: what keeps this user from having a client. */
export const lockedData = (): string | null => lockedIn(userDataFolder())

/** Answers false when nobody listens there any more. */
const handOver = (address: string, links: readonly string[]): Promise<boolean> =>
  new Promise((resolve, reject) => {
    const socket = createConnection(address, () => socket.end(JSON.stringify(links)))
    socket.once('close', () => resolve(true))
    socket.once('error', (error: NodeJS.ErrnoException) =>
      ['ECONNREFUSED', 'ENOENT'].includes(error.code!) ? resolve(false) : reject(error),
    )
  })

/** Other programs can reach the socket too: nothing but our links is taken from it. */
function parseLinks(text: string): string[] {
  const links = parseJson(text)
  return Array.isArray(links) ? links.filter(isOwnLink) : []
}
