/** Reads what was dropped or pasted. This runs in a worker: a film would hold the page up for seconds. */
import type { GivenFile } from '@common/host/pageMessages'

async function read({ address, name, type, lastModified }: GivenFile): Promise<File> {
  const reader = (await fetch(address)).body?.getReader()
  // A worker's Blobs pass through the page's own thread too: in small pieces they hold up nobody.
  const pieces: Blob[] = []
  for (;;) {
    const piece = await reader?.read()
    if (!piece?.value) return new File(pieces, name, { type, lastModified })
    pieces.push(new Blob([piece.value]))
  }
}

self.onmessage = async ({ data }: MessageEvent<GivenFile[]>) =>
  self.postMessage(await Promise.all(data.map(read)).catch(String))
