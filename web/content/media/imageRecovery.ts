/** Gives pictures a second chance whose address no longer works: those of attachments are signed and expire. */
import { languageFor } from '@common/texts/define'
import type { FileId } from '@web/data'
import { ApiClient, getThumbnailUrl } from '@web/services'
import { useRootStore } from '@web/store'
import { freshFileOf } from './freshAddress'

const PLACEHOLDERS = { zh: '/img/img-zh-err.png', en: '/img/img-en-err.png' }

const isImageErrorPlaceholder = (address: string | null | undefined): boolean =>
  Object.values(PLACEHOLDERS).some((placeholder) => placeholder === address)

/** The addresses that failed on each picture. */
const failedAddresses = new WeakMap<HTMLImageElement, Set<string>>()

async function freshAddress(
  fileId: FileId | string | undefined,
  isSmall: boolean,
): Promise<string | undefined> {
  if (!/^[1-9]\d*$/.test(String(fileId)) || !useRootStore().isOnLine) return undefined
  if (isSmall) {
    const file = await freshFileOf({ id: Number(fileId) })
    return file && getThumbnailUrl(file)
  }
  const answer = await ApiClient.get<{ url?: string }>(
    '/file/format',
    { file_id: String(fileId) },
    { silent: true },
  )
  return answer.kind === 'done' ? answer.data?.url : undefined
}

/** How the service says that lists can't show anything of a picture. It may open by itself all the same. */
const NOTHING_FOR_LISTS = 415

const isLeftOutOfLists = async (address: string): Promise<boolean> =>
  (await fetch(address).catch(() => undefined))?.status === NOTHING_FOR_LISTS

/**
 * Call it whenever a picture fails: it then tries a fresh address of the service, once, then the other address,
 * and in the end a picture that says that there is none. `isSmall`: only the small picture will do, or the cover of a
 * video. Answers false, and changes nothing, for one that the service keeps out of lists.
 */
export async function recoverMemoPreviewImage(
  picture: HTMLImageElement,
  fileId?: FileId | string,
  otherAddress?: string,
  isSmall = false,
): Promise<boolean> {
  const address = picture.getAttribute('src') ?? ''
  const failed = failedAddresses.get(picture) ?? new Set()
  if (isImageErrorPlaceholder(address) || failed.has(address)) return true
  failedAddresses.set(picture, failed.add(address))

  const fresh = failed.size === 1 ? await freshAddress(fileId, isSmall) : undefined
  const next = [fresh, otherAddress].find((one) => one && !failed.has(one))
  const isLeftOut = isSmall && !next && (await isLeftOutOfLists(address))
  if (!picture.isConnected || picture.getAttribute('src') !== address) return true
  if (isLeftOut) return false
  const isEnglish = languageFor(useRootStore().me?.language) === 'en'
  picture.src = next ?? PLACEHOLDERS[isEnglish ? 'en' : 'zh']
  return true
}
