/**
 * Where the service has files now. A stored address ends after a day, and when the local service does: then all that a
 * view shows fails at once, and is asked for together.
 */
import { computed, ref, watch } from 'vue'
import { DBUtil, type FileId, isLocal, type MemoFile } from '@web/data'
import { getFullUrl, getThumbnailUrl } from '@web/services'
import { sleep } from '@web/services/pacing'
import { useRootStore } from '@web/store'

const ASKED_TOGETHER_MS = 30

interface Question {
  ids: Set<FileId>
  answer: Promise<MemoFile[]>
}
let question: Question | undefined

function beginQuestion(): Question {
  const ids = new Set<FileId>()
  const answer = sleep(ASKED_TOGETHER_MS).then(() => {
    question = undefined
    return DBUtil.refreshFiles([...ids].map((id) => ({ id })))
  })
  return { ids, answer }
}

/** The service's record of a file, with addresses that work now. */
export async function freshFileOf({ id }: Pick<MemoFile, 'id'>): Promise<MemoFile | undefined> {
  if (isLocal(id)) return undefined
  const { ids, answer } = (question ??= beginQuestion())
  ids.add(id)
  return (await answer).find((file) => file.id === id)
}

export const freshAddressOf = async (file: MemoFile): Promise<string | undefined> =>
  (await freshFileOf(file))?.url

/** Where the moving half of a live photo plays from: `<video :src="address" @error="renew" />`. */
export function useFilmAddress(film: () => MemoFile | undefined) {
  const fresh = ref<string>()
  watch(film, () => (fresh.value = undefined))
  const address = computed(() => {
    const file = film()
    return fresh.value ?? (file && ((useRootStore().isOnLine && getFullUrl(file)) || getThumbnailUrl(file)))
  })
  /** Tries a fresh address, once. Answers whether there is one. */
  async function renew(): Promise<boolean> {
    const file = film()
    if (fresh.value || !file) return false
    fresh.value = await freshAddressOf(file)
    return !!fresh.value
  }
  return { address, renew }
}
