/** Writing through the desktop host, which says of every file whether it has reached the disk. */
import type { ExportAnswer, ExportPlace } from '@common/host/exportMessages'
import { dataAddressOf, host } from '@web/services'
import { untilCancelled } from './exportRun'

/** Small enough that the window stays alive while a piece passes through the program that draws it. */
const PIECE_BYTES = 1024 * 1024

export function mustBeDone({ ok, error }: ExportAnswer): void {
  if (!ok) throw new Error(error ?? 'REFUSED')
}

export interface WriteOptions {
  signal: AbortSignal
  onProgress?: (share: number) => void
}

export async function writeThroughHost(
  place: ExportPlace,
  content: Blob,
  { signal, onProgress, asPdf }: WriteOptions & { asPdf?: boolean },
): Promise<void> {
  for (let offset = 0, hasMore = true; hasMore; offset += PIECE_BYTES) {
    hasMore = offset + PIECE_BYTES < content.size
    const address = await dataAddressOf(content.slice(offset, offset + PIECE_BYTES))
    signal.throwIfAborted()
    const piece = { ...place, buffer: address.split(',')[1] ?? '', offset, hasMore, asPdf }
    mustBeDone(await untilCancelled(host.request('export:writeFile', piece), signal))
    onProgress?.(Math.min((offset + PIECE_BYTES) / content.size, 1))
  }
}

/** A cancel also ends what the host is doing there, and leaves nothing unfinished behind. */
export const cancelWith = (signal: AbortSignal, rootPath: string): void =>
  signal.addEventListener('abort', () => void host.request('export:cancel', { rootPath }))
