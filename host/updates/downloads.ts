/** Fetches what will be run as the client's own code: only from where nobody can change it on its way. */
import { open, rm } from 'node:fs/promises'
import { download, type Answered } from '@common/downloads'
import type { UpdateEnvelopes } from '@common/host/updates'
import { clamp } from '@common/numbers'
import type { HostBasics } from '../basics'
import { hostFetch, logProxyPolicyEvent } from '../session/proxy'

const MOST_REDIRECTS = 5
const NEVER_ABORTED = new AbortController().signal

export interface UpdaterNeeds extends Omit<HostBasics, 'translator'> {
  /** The user's alone, and apart from the client's own files. */
  folder: string
  tell: <Type extends keyof UpdateEnvelopes>(type: Type, data: UpdateEnvelopes[Type]) => void
}

function isSafeSource({ protocol, hostname, origin }: URL, serviceAddress: string): boolean {
  return protocol === 'https:' || (hostname === '127.0.0.1' && origin === serviceAddress)
}

/** Follows redirects itself, so that none of them leads to a plain connection. */
async function ask(needs: UpdaterNeeds, address: string, signal: AbortSignal): Promise<Answered> {
  const { configuration, shared } = needs
  let url = new URL(address)
  for (let redirects = 0; redirects <= MOST_REDIRECTS; redirects++) {
    if (!isSafeSource(url, configuration.page.serviceAddress))
      throw new Error(`No update is taken from ${url.origin}`)
    logProxyPolicyEvent('request:downloadFile', shared.disableSystemProxy, { method: 'get', url: url.href })
    const answer = await hostFetch(url.href, needs, { signal, redirect: 'manual' })
    const next = answer.status >= 300 && answer.status < 400 && answer.headers.get('location')
    if (!next) return answer
    url = new URL(next, url)
  }
  throw new Error('Too many redirects')
}

export async function downloadText(needs: UpdaterNeeds, address: string): Promise<string> {
  const pieces: Uint8Array[] = []
  await download(
    (signal) => ask(needs, address, signal),
    (piece) => pieces.push(piece),
    { signal: NEVER_ABORTED },
  )
  return Buffer.concat(pieces).toString()
}

/** Tells the page of each further percent. A download that fails leaves no file. */
export async function downloadFile(needs: UpdaterNeeds, address: string, target: string): Promise<void> {
  const file = await open(target, 'w', 0o600)
  let [length, received, told] = [0, 0, 0]
  async function askForFile(signal: AbortSignal): Promise<Answered> {
    const answer = await ask(needs, address, signal)
    length = Number(answer.headers.get('content-length'))
    return answer
  }
  async function take(piece: Uint8Array): Promise<void> {
    await file.appendFile(piece)
    received += piece.length
    // 0 means that no download runs. One of unknown length stays at its beginning.
    const percent = length ? clamp(Math.round((100 * received) / length), 1, 100) : 1
    if (percent !== told) needs.tell('isDownload', { percent: (told = percent) })
  }
  try {
    await download(askForFile, take, { signal: NEVER_ABORTED }).finally(() => file.close())
  } catch (error) {
    await rm(target, { force: true })
    throw error
  }
}
