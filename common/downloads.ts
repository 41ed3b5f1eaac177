/** Reads an attachment piece by piece, for the host and for pages alike. */

/** A download that stands still for so long has failed. One that moves may take as long as it needs. */
export const DOWNLOAD_TIMEOUT_MS = 30_000

export interface Answered extends Pick<Response, 'ok' | 'status'> {
  headers: { get(name: string): string | null }
  body: { getReader(): { read(): Promise<{ value?: Uint8Array }> } } | null
}

/** Settles once `take` has had every byte. Rejects for anything less. */
export async function download(
  ask: (signal: AbortSignal) => Promise<Answered>,
  take: (piece: Uint8Array<ArrayBuffer>) => unknown,
  { signal, timeout = DOWNLOAD_TIMEOUT_MS }: { signal: AbortSignal; timeout?: number },
): Promise<void> {
  signal.throwIfAborted()
  const request = new AbortController()
  const stop = () => request.abort(signal.reason)
  const watch = () => setTimeout(() => request.abort(new Error('The download stands still')), timeout)
  let timer = watch()
  signal.addEventListener('abort', stop)
  try {
    const { ok, status, headers, body } = await ask(request.signal)
    if (!ok) throw new Error(`HTTP error! status: ${status}`)
    const reader = body?.getReader()
    let size = 0
    for (let piece; (piece = (await reader?.read())?.value); size += piece.length) {
      clearTimeout(timer)
      await take(piece as Uint8Array<ArrayBuffer>)
      timer = watch()
    }
    if (!size) throw new Error('Empty response body')
    // In the client's own web view a connection that is cut looks like a clean end.
    if (size < Number(headers.get('content-length'))) throw new Error('The download broke off')
  } finally {
    clearTimeout(timer)
    signal.removeEventListener('abort', stop)
    request.abort()
  }
}
