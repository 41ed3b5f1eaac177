import { computed, ref, shallowRef } from 'vue'
import { getTz } from '@common/dates'
import { DBUtil, isLocalSlug, type MemoHistoryEntry, type MemoRecord } from '@web/data'
import { ApiClient, environment, newestWins, servicePath } from '@web/services'
import { translate } from '@web/shell/i18n'
import { mergeHistory, type MemoVersionEntry, versionsFromService } from './mergeHistory'

/** The service says these in Chinese to everybody. */
const REFUSALS: Record<string, string> = {
  历史版本中的附件已不可用: 'filesUnavailable',
  该历史版本暂不可恢复: 'restoreDisabled',
}

const say = (key: string) => translate(`components.history.${key}`)

/** Null when the service can't be asked. */
async function fetchNetHistory(slug: string): Promise<MemoVersionEntry[] | null> {
  if (isLocalSlug(slug)) return []
  if (DBUtil.isOffline) return null
  let answer = await ApiClient.callMemoVersionsV2(
    'GET',
    servicePath`/memo/${slug}/versions`,
    {},
    { silent: true },
  )
  if (answer.kind !== 'done' || !Array.isArray(answer.data))
    answer = await ApiClient.get(servicePath`/memo/${slug}/revisions`, {}, { silent: true })
  if (answer.kind !== 'done') return null
  return Array.isArray(answer.data) ? versionsFromService(answer.data, environment.clock.now()) : []
}

/** The earlier versions of one memo. This device's show at once; the service's join them when they come. */
export function useMemoHistory() {
  const states = shallowRef<MemoHistoryEntry[]>([])
  const versions = shallowRef<MemoVersionEntry[] | null>([])
  const loading = ref(true)
  const beginNewest = newestWins()
  let slug = ''

  async function load(memo: MemoRecord) {
    const isNewest = beginNewest()
    states.value = []
    versions.value = []
    loading.value = true
    try {
      // The service may have given the memo its slug since the card was drawn.
      const current = (await DBUtil.findMemo(null, memo.slug))?.slug ?? memo.slug
      const saved = await DBUtil.getHistoryBySlug(current)
      if (!isNewest()) return
      slug = current
      states.value = saved
      const fetched = await fetchNetHistory(current)
      if (isNewest()) versions.value = fetched
    } finally {
      if (isNewest()) loading.value = false
    }
  }

  /** Answers why it did not work, or null. */
  async function restore({ revision_id, old_value }: MemoVersionEntry): Promise<string | null> {
    const restored = slug
    if (!revision_id)
      return (await DBUtil.restoreLocalHistoryDraft(restored, old_value)) instanceof Error
        ? say('restoreFailed')
        : null

    const path = servicePath`/memo/${restored}/versions/${revision_id}/restore`
    const tz = getTz(environment.clock.now())
    const answer = await ApiClient.callMemoVersionsV2('POST', path, { tz }, { silent: true })
    if (answer.kind !== 'done') {
      // A sync shows what the service has now. Fetching the memo by itself would replace what is not sent yet.
      DBUtil.sync()
      const known = REFUSALS[answer.message]
      return known ? say(known) : answer.message || say('restoreFailed')
    }
    let memo: unknown = await DBUtil.applyRestoredMemo(restored, answer.data)
    if (memo instanceof Error) memo = await DBUtil.refetchMemoAfterRestoreFail(restored)
    return !memo || memo instanceof Error ? say('restoreFailed') : null
  }

  return {
    historyList: computed(() => mergeHistory(versions.value ?? [], states.value)),
    isOnlyLocal: computed(() => versions.value === null),
    loading,
    load,
    restore,
  }
}
