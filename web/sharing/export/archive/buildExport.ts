/** Makes the one file of an export: a ZIP of the document and the attachments, or the page for a PDF. */
import { environment, getKeptUrl } from '@web/services'
import { AttachmentFetcher, type Attachment } from '../attachments'
import { ExportDocument } from '../exportDocument'
import { exportName } from '../exportRun'
import type { MemoSource } from '../memoSource'
import { htmlForm } from '../page/exportPage'
import type { ExportFormat } from '../requests'
import type { Shortfall } from '../shortfall'
import { openKeptFiles } from './keptFiles'
import { printablePicture, printForm } from './printForm'
import { markdownForm, textForm } from './textForms'
import { packZip } from './zip'

const FORMS = { html: htmlForm, md: markdownForm, txt: textForm }

export interface BuildOptions {
  format: ExportFormat
  userName: string
  signal: AbortSignal
  /** How many memos are there with all their attachments. */
  onProgress: (done: number) => void
  onPacking: (share: number) => void
}

export async function buildExport(
  source: MemoSource,
  { format, userName, signal, onProgress, onPacking }: BuildOptions,
): Promise<{ content: Blob; shortfall: Shortfall }> {
  const isPrint = format === 'pdf'
  const isWanted = ({ kind }: Attachment) => !isPrint || kind === 'image'
  const kept = await openKeptFiles(signal)
  const fetcher = new AttachmentFetcher(kept, signal)
  const pictures = new Map<string, string>()
  const document = new ExportDocument(isPrint ? printForm(pictures) : FORMS[format], userName, source.total)
  const paths = new Set<string>()

  /** What the service can't give may still be on this device as a small picture. It counts as missing all the same. */
  async function takeOwnCopies(attachments: readonly Attachment[]) {
    for (const { path, kind, file } of attachments) {
      const address = kind === 'image' && !kept.has(path) ? getKeptUrl(file) : ''
      if (address.startsWith('item:')) await kept.takeSmaller(address, path).catch(() => undefined)
    }
  }

  async function preparePictures(attachments: readonly Attachment[]) {
    pictures.clear()
    for (const { path } of attachments) {
      signal.throwIfAborted()
      const content = kept.get(path)
      const picture = content && (await printablePicture(content).catch(() => null))
      if (picture) pictures.set(path, picture)
      else fetcher.missing.add(path)
    }
  }

  let done = 0
  for await (const memos of source.pages()) {
    const withFiles = memos
      .map(({ attachments }) => attachments.filter(isWanted))
      .filter(({ length }) => length)
    const attachments = withFiles.flat()
    onProgress((done += memos.length - withFiles.length))
    await fetcher.fetch(withFiles, await fetcher.absent(attachments), () => onProgress(++done))
    await takeOwnCopies(attachments)
    if (isPrint) await preparePictures(attachments)
    for (const { path } of attachments) paths.add(path)
    document.add(memos)
  }

  const { isFirstSyncOpen } = source
  const shortfall = { memos: document.count, missingFiles: fetcher.missing.size, isFirstSyncOpen }
  if (isPrint) return { content: document.finish(), shortfall }

  const files = [...paths].flatMap((path) => (kept.has(path) ? { path, content: kept.get(path)! } : []))
  const folder = exportName(userName)
  const entries = [{ path: document.name, content: document.finish() }, ...files].map(
    ({ path, content }) => ({
      path: `${folder}/${path}`,
      content,
    }),
  )
  const date = new Date(environment.clock.now())
  return { content: await packZip(entries, { date, signal, onProgress: onPacking }), shortfall }
}
