/** Lets the main page write an export where the user wants it. Neither its bytes nor signed addresses are logged. */
import { mkdir, stat } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { isFlag, isNumber, isRecord, isText, listOf } from '@common/checks'
import { safeFileName } from '@common/fileNames'
import type { ExportAnswer, ExportPiece, ExportPlace, ExportRequests } from '@common/host/exportMessages'
import type { Program } from '../app/program'
import type { HostBasics } from '../basics'
import { ExportFiles, type ExportTools } from '../export/exportFiles'
import { PickedPlaces } from '../export/pickedPlaces'
import { EnhancedLogger } from '../log/logging'
import { askWhereToSave } from '../platform/savePath'
import { hostFetch } from '../session/proxy'
import { request, type Channel } from './ipcHub'

type Payload<Name extends keyof ExportRequests> = ExportRequests[Name]['payload']

const log = new EnhancedLogger('app')

const REFUSED: ExportAnswer = { ok: false }

const has =
  <Name extends string>(...names: Name[]) =>
  (value: unknown): value is Record<Name, string> & Record<string, unknown> =>
    isRecord(value) && names.every((name) => isText(value[name]) && value[name] !== '')

const isPlace = has('rootPath', 'relativePath')

const isPiece = (value: unknown): value is ExportPiece =>
  isPlace(value) &&
  (isText(value.buffer) || listOf(isNumber)(value.buffer)) &&
  isNumber(value.offset ?? 0) &&
  isFlag(value.hasMore ?? false) &&
  isFlag(value.asPdf ?? false)

const isDownload = (value: unknown): value is Payload<'export:writeFileFromUrl'> =>
  isPlace(value) && isText(value.url) && /^https?:\/\//i.test(value.url) && isNumber(value.timeout ?? 0)

const isFolderWish = (value: unknown): value is Payload<'export:pickDirectory'> =>
  isRecord(value) && isText(value.subfolderName ?? '')

/** Without the addresses that the messages of failed requests hold. */
function reasonOf(error: unknown): string {
  const { code, message = String(error) } = error as NodeJS.ErrnoException
  return isText(code) ? code : message.replace(/https?:\/\/.*/gis, '…')
}

interface ExportNeeds extends Pick<HostBasics, 'desktop' | 'shared' | 'store'> {
  program: Program
}

export function exportChannels({ desktop, shared, store, program }: ExportNeeds): readonly Channel[] {
  const picked = new PickedPlaces()
  const tools: ExportTools = {
    fetch: (address, signal) => hostFetch(address, { desktop, shared }, { signal }),
    printPdf: (page, target) => desktop.shell.printPdf(page, target),
  }
  const files = new ExportFiles(tools, store)
  program.onExit(() => files.removeAtExit())

  async function answer(work: Promise<unknown>): Promise<ExportAnswer> {
    try {
      await work
      return { ok: true }
    } catch (error) {
      log.warn('A file of the export was not written:', reasonOf(error))
      return { ok: false, error: reasonOf(error) }
    }
  }

  async function write(place: ExportPlace, work: (path: string) => Promise<void>): Promise<ExportAnswer> {
    const path = await picked.pathOf(place)
    return path === null ? REFUSED : answer(work(path))
  }

  const unlogged = [
    request('export:fileExists', isPlace, false, async (place) => {
      const path = await picked.pathOf(place)
      return path !== null && (await stat(path).catch(() => null))?.isFile() === true
    }),
    request('export:writeFile', isPiece, REFUSED, (piece) => {
      const bytes = isText(piece.buffer) ? Buffer.from(piece.buffer, 'base64') : Buffer.from(piece.buffer)
      return write(piece, (path) => files.writePiece(path, bytes, piece))
    }),
    request('export:writeFileFromUrl', isDownload, REFUSED, (wish) =>
      write(wish, (path) => files.download(path, wish.url, wish.timeout || undefined)),
    ),
  ]

  return [
    ...unlogged.map((channel) => ({ ...channel, isLogged: false })),
    request('export:pickDirectory', isFolderWish, { canceled: true }, async ({ subfolderName }, from) => {
      try {
        const [chosen] = await desktop.dialogs.chooseFiles({ kind: 'folder' }, from)
        if (!chosen) return { canceled: true }
        const name = safeFileName(subfolderName || 'kovra-export')
        // An export goes on in its folder, also when its user has chosen just that one.
        const rootPath = basename(chosen) === name ? chosen : join(chosen, name)
        await mkdir(rootPath, { recursive: true })
        picked.addFolder(rootPath)
        return { canceled: false, rootPath }
      } catch (error) {
        log.error('export:pickDirectory failed:', error)
        return { canceled: true, error: reasonOf(error) }
      }
    }),
    request(
      'export:pickFile',
      has('name'),
      { canceled: true, error: 'The dialog did not open' },
      async ({ name }, from) => {
        const path = await askWhereToSave(desktop.dialogs, { name: safeFileName(name) }, from)
        if (path === null) return { canceled: true }
        picked.addFile(path)
        return { canceled: false, place: { rootPath: dirname(path), relativePath: basename(path) } }
      },
    ),
    request('export:ensureDir', has('dirPath'), REFUSED, async ({ dirPath }) =>
      (await picked.isInFolder(dirPath)) ? answer(mkdir(dirPath, { recursive: true })) : REFUSED,
    ),
    request('export:cancel', has('rootPath'), REFUSED, ({ rootPath }) => answer(files.cancel(rootPath))),
  ]
}
