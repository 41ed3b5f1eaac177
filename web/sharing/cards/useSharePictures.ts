/** The pictures of memos for a card. Each is loaded once and lies inside the card, so that every capture has it. */
import { computed, shallowRef } from 'vue'
import { isVideoFile } from '@common/memos/mediaFiles'
import { shareCardVisualFiles } from '@common/memos/videoFiles'
import { DBUtil, isFileExpire, isLocal, type MemoFile, type MemoRecord } from '@web/data'
import { environment, getFullUrl, getKeptUrl } from '@web/services'
import { sleep } from '@web/services/pacing'
import { loadPicture, scaledPicture } from '../scaledPicture'

/** A card is 360 px wide, and its picture twice that. */
const WIDEST_PX = 960
/** Each photo has ten seconds. One that takes them and brings nothing says that the connection hangs. */
const HANGS_AFTER_MS = 9000
/** It is tried again at a fresh address, which a service that hangs never tells. */
const LONGEST_WAIT_MS = 20_000

const addressOf = (file: MemoFile) => (isVideoFile(file) ? file.thumbnail_url : getFullUrl(file))

async function inlined(file: MemoFile, isOwnCopy: boolean): Promise<string | null> {
  const isExpired = !file.file && isFileExpire(file, environment.clock.now())
  const fresh = async () => (isLocal(file.id) ? [] : await DBUtil.refreshFiles([file])).map(addressOf)[0]
  const ways = isOwnCopy ? [() => getKeptUrl(file)] : [() => !isExpired && addressOf(file), fresh]
  const type = /\.(jpe?g|heic|mp4|mov)$/i.test(file.name) ? 'jpeg' : 'png'
  for (const way of ways) {
    try {
      const address = await way()
      if (address) return scaledPicture(await loadPicture(address), WIDEST_PX, type)
    } catch {
      // The next way may lead there.
    }
  }
  return null
}

export function useSharePictures(memos: readonly Pick<MemoRecord, 'files'>[]) {
  const files = memos.map((memo) => shareCardVisualFiles(memo.files))
  const loaded = shallowRef<(string | null)[][] | null>(null)
  async function load() {
    const all = files.flat()
    const found = new Map<MemoFile, string>()
    const take = async (file: MemoFile, isOwnCopy: boolean) => {
      const picture = await inlined(file, isOwnCopy)
      if (picture) found.set(file, picture)
    }
    // One after the other: on a slow connection, of several that begin together none would make it.
    for (const file of all) {
      const begun = Date.now()
      await Promise.race([take(file, false), sleep(LONGEST_WAIT_MS)])
      if (!found.has(file) && Date.now() - begun > HANGS_AFTER_MS) break
    }
    // The client's own copies are there without a connection.
    await Promise.all(all.filter((file) => !found.has(file)).map((file) => take(file, true)))
    loaded.value = files.map((own) => own.map((file) => found.get(file) ?? null))
  }
  void load()
  return {
    isLoading: computed(() => !loaded.value),
    /** The `data:` addresses of each memo's pictures. */
    pictures: computed(() =>
      memos.map((_, place) => loaded.value?.[place]?.filter((one) => one !== null) ?? []),
    ),
    missingCount: computed(() => loaded.value?.flat().filter((one) => one === null).length ?? 0),
  }
}
