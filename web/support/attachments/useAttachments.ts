/** The files of a message that is being written, for the feedback form and a reply alike. */
import { effectScope, shallowReactive, shallowRef, watch } from 'vue'
import { isRecord, isText } from '@common/checks'
import type { FeedbackFile } from '@common/service/support'
import { snackbarService } from '@web/kit'
import { translate } from '@web/shell/i18n'
import { asJson } from '@web/store'
import { choiceKey, useKept } from '../useDraft'
import { createUploader } from './upload'

export interface FeedbackAttachment {
  /** After a reload only the address is left. */
  file?: File
  name: string
  type: string
  /** "interrupted": the page went away during the upload, and took the file along. */
  status: 'pending' | 'uploading' | 'uploaded' | 'error' | 'interrupted'
  url?: string
  /** A log that the client has added by itself. It leaves only with the message, and only if the user allows. */
  bugTraceLog: boolean
}

type Kept = Pick<FeedbackAttachment, 'name' | 'type' | 'url'>

const isKeptList = (value: unknown): value is Kept[] =>
  Array.isArray(value) &&
  value.every((file) => isRecord(file) && [file.name, file.type, file.url ?? ''].every(isText))

export function getFileType({ name, type }: Pick<File, 'name' | 'type'>): string {
  return /^(image|video|audio)\//.exec(type)?.[1] ?? (/\.log$/i.test(name) ? 'log' : 'unknown')
}

const keyOf = ({ name, size, lastModified }: File) => `file-${name}-${size}-${lastModified}`

const attachmentOf = (file: File, bugTraceLog: boolean) =>
  shallowReactive<FeedbackAttachment>({
    file,
    name: file.name,
    type: file.type,
    status: 'pending',
    bugTraceLog,
  })

type Attachments = ReturnType<typeof createAttachments>

const byDraft = new Map<string, Attachments>()

/** They belong to the draft: an upload goes on while its form is closed, and is there when it opens again. */
export function useAttachments(draftName: string): Attachments {
  const attachments = byDraft.get(draftName) ?? effectScope(true).run(() => createAttachments(draftName))!
  byDraft.set(draftName, attachments)
  return attachments
}

function createAttachments(draftName: string) {
  const kept = useKept(
    choiceKey(draftName, 'files'),
    asJson(isKeptList, () => []),
  )
  const files = shallowRef<FeedbackAttachment[]>(
    kept.value.map((file) => ({
      ...file,
      status: file.url ? 'uploaded' : 'interrupted',
      bugTraceLog: false,
    })),
  )
  watch(
    () =>
      files.value
        .filter(({ bugTraceLog }) => !bugTraceLog)
        .map(({ name, type, url }) => ({ name, type, url })),
    (chosen) => (kept.value = chosen),
    { flush: 'sync' },
  )
  const uploadFileAsync = createUploader()
  /** Those that run or have succeeded. A file that is chosen twice travels once. */
  const uploads = new Map<string, Promise<string | undefined>>()
  /** Ends the wait of a message when the user takes a file back. */
  let onRemoved = () => {}

  async function upload(attachment: FeedbackAttachment) {
    if (!attachment.file) return
    const key = keyOf(attachment.file)
    if (!uploads.has(key)) uploads.set(key, uploadFileAsync(attachment.file))
    attachment.status = 'uploading'
    attachment.url = await uploads.get(key)
    attachment.status = attachment.url ? 'uploaded' : 'error'
    if (!attachment.url) uploads.delete(key)
  }

  return {
    files,

    add(chosen: readonly File[]) {
      const batch = chosen.map((file) => attachmentOf(file, false))
      const isChosenAgain = ({ status, name }: FeedbackAttachment) =>
        status === 'interrupted' && chosen.some((file) => file.name === name)
      files.value = [...files.value.filter((earlier) => !isChosenAgain(earlier)), ...batch]
      for (const attachment of batch) void upload(attachment)
    },

    /** They take the place of the earlier ones. */
    setLogs(logs: readonly File[]) {
      const others = files.value.filter(({ bugTraceLog }) => !bugTraceLog)
      files.value = [...others, ...logs.map((log) => attachmentOf(log, true))]
    },

    remove(attachment: FeedbackAttachment) {
      files.value = files.value.filter((other) => other !== attachment)
      onRemoved()
    },

    /** Waits for the uploads, those that begin meanwhile too, and tries the failed ones once more. */
    async finish({ withLogs }: { withLogs: boolean }): Promise<FeedbackFile[]> {
      const wanted = () => files.value.filter(({ bugTraceLog }) => withLogs || !bugTraceLog)
      for (const attachment of wanted()) if (attachment.status === 'error') attachment.status = 'pending'
      const unfinished = () => wanted().filter(({ status }) => status === 'pending' || status === 'uploading')
      while (unfinished().length > 0)
        await new Promise<unknown>((resolve) => {
          onRemoved = () => resolve(undefined)
          void Promise.all(unfinished().map(upload)).then(resolve)
        })
      const byAddress = new Map(wanted().flatMap((file) => (file.url ? [[file.url, file] as const] : [])))
      return [...byAddress].map(([file_url, file]) => ({ file_type: getFileType(file), file_url }))
    },

    /** The message is stored. The user hears of what did not go with it. */
    clearAfterSending() {
      const count = files.value.filter(({ url, bugTraceLog }) => !url && !bugTraceLog).length
      if (count > 0)
        snackbarService.show({ type: 'warning', message: translate('support.leftOut', { count }) })
      files.value = []
      uploads.clear()
    },
  }
}
