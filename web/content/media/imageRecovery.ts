/** Gives pictures a second chance whose address no longer works: those of attachments are signed and expire. */
import { languageFor } from '@common/texts/define'
import { DBUtil, type FileId } from '@web/data'
import { ApiClient, getThumbnailUrl } from '@web/services'
import { useRootStore } from '@web/store'

const PLACEHOLDERS = { zh: '/img/img-zh-err.png', en: '/img/img-en-err.png' }

const isImageErrorPlaceholder = (address: string | null | undefined): boolean =>
  Object.values(PLACEHOLDERS).some((placeholder) => placeholder === address)

/** The addresses that failed on each picture. */
const failedAddresses = new WeakMap<HTMLImageElement, Set<string>>()

async function freshAddress(
  fileId: FileId | string | undefined,
  isSmall: boolean,
): Promise<string | undefined> {
  if (!/^[1-9]\d*$/.test(String(fileId)) || !useRootStore().isOnLine || !navigator.onLine) return undefined
  if (isSmall) {
    const [file] = await DBUtil.refreshFiles([{ id: Number(fileId) }])
    return file && getThumbnailUrl(file)
  }
  const answer = await ApiClient.get<{ url?: string }>(
    '/file/format',
    { file_id: String(fileId) },
    { silent: true },
  )
  return answer.kind === 'done' ? answer.data?.url : undefined
}

/**
 * Call it whenever a picture fails: it then tries a fresh address of the service, once, then the other address,
 * and in the end a picture that says that there is none. `isSmall`: the small picture is enough.
 */
export async function recoverMemoPreviewImage(
  picture: HTMLImageElement,
  fileId?: FileId | string,
  otherAddress?: string,
  isSmall = false,
): Promise<void> {
  const address = picture.getAttribute('src') ?? ''
  const failed = failedAddresses.get(picture) ?? new Set()
  if (isImageErrorPlaceholder(address) || failed.has(address)) return
  failedAddresses.set(picture, failed.add(address))

  const fresh = failed.size === 1 ? await freshAddress(fileId, isSmall) : undefined
  if (!picture.isConnected || picture.getAttribute('src') !== address) return
  const isEnglish = languageFor(useRootStore().me?.language) === 'en'
  picture.src =
    [fresh, otherAddress].find((next) => next && !failed.has(next)) ?? PLACEHOLDERS[isEnglish ? 'en' : 'zh']
}
