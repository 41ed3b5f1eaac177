import { computed, ref, shallowRef, watch } from 'vue'
import { useI18n } from 'vue-i18n'
import { DBUtil, isLive, isLocalSlug, type MemoRecord } from '@web/data'
import { useSnackbar } from '@web/kit'
import { useHeldMemos } from '@web/memo'
import { ApiClient, eventTracker, newestWins, useBusEvents } from '@web/services'
import { ensureAiAgreement } from '@web/shell/ai'
import { asFlag, storedValue, useStatStore } from '@web/store'
import { fetchRelatedMemos, type RecommendedMemo } from '../relatedMemos'
import { hasRelatedMemos } from '../relatedSwitch'

/** Among fewer memos nothing is looked for. */
const LEAST_MEMOS = 15

function storedFlag(key: string) {
  const stored = storedValue(key, asFlag(false))
  const flag = ref(stored.read())
  watch(flag, (isOn) => stored.write(isOn))
  return flag
}

/**
 * The memos that are related to the shown one, and what the user can say about them. `mayLeave` is asked before the
 * shown one is written to: somebody may be writing in it.
 */
export function useRelatedMemos(shown: () => MemoRecord | null, mayLeave: () => boolean) {
  const { t } = useI18n()
  const snackbar = useSnackbar()
  const stat = useStatStore()

  const found = shallowRef<RecommendedMemo[]>([])
  const deleted = ref(new Set<string>())
  const state = ref<'loading' | 'loaded' | 'failed' | 'unsynced'>('loading')
  const hidesSameTag = storedFlag('hideSomeTag')
  const isDefaultExpanded = storedFlag('zivoDefaultExpand')
  const hasEnoughMemos = computed(() => stat.memoCount >= LEAST_MEMOS)
  /** The memo that may be asked about now. */
  const slug = computed(() => (hasRelatedMemos() && hasEnoughMemos.value ? shown()?.slug : undefined))
  const beginFetching = newestWins()

  async function fetchRecommendedMemos() {
    const isNewest = beginFetching()
    const asked = slug.value
    state.value = asked && isLocalSlug(asked) ? 'unsynced' : 'loading'
    if (!asked || isLocalSlug(asked)) return
    const mayAsk = (await ensureAiAgreement()) && isNewest()
    const list = mayAsk ? await fetchRelatedMemos(asked, hidesSameTag.value) : []
    if (!isNewest()) return
    found.value = list ?? found.value
    state.value = list ? 'loaded' : 'failed'
  }

  watch(
    slug,
    () => {
      found.value = []
      void fetchRecommendedMemos()
    },
    { immediate: true },
  )
  watch(hidesSameTag, (hides) => {
    eventTracker.track('related_note_filter', { filter: hides ? 'hide_same_tag' : 'all' })
    void fetchRecommendedMemos()
  })
  useBusEvents({
    'memo-deleted': (memo) => deleted.value.add(memo.slug),
    'memo-delete-undone': (memo) => deleted.value.delete(memo.slug),
    'memo-updated'(changed) {
      if (!isLive(changed)) return deleted.value.add(changed.slug)
      found.value = found.value.map((entry) =>
        entry.memo.slug === changed.slug ? { ...entry, memo: { ...entry.memo, ...changed } } : entry,
      )
    },
  })

  useHeldMemos(() => found.value.map(({ memo }) => memo.slug))

  async function markAsNotRelated(memo: MemoRecord) {
    const target = slug.value
    const outcome = await ApiClient.post('/memo/recommend_ignore', {
      recommend_type: 'memo',
      recommend_target: target,
      memo_slug: memo.slug,
      feedback_type: 'IRRELEVANT',
      action: 'add',
    })
    if (outcome.kind !== 'done') return
    snackbar.success(t('memoDetail.markAsNotRelatedSuccess'))
    if (slug.value !== target) return
    found.value = found.value.filter((entry) => entry.memo.slug !== memo.slug)
    await fetchRecommendedMemos()
  }

  /** The view hears of the saved memo as of any other edit. */
  async function markAsRelated(memo: MemoRecord) {
    if (!mayLeave()) return
    if (await DBUtil.addMemoReference(memo, shown())) snackbar.success(t('memoDetail.markAsRelatedSuccess'))
    else snackbar.error(t('memoDetail.markAsRelatedFailed'))
  }

  return {
    list: computed(() => found.value.filter(({ memo }) => !deleted.value.has(memo.slug))),
    state,
    hidesSameTag,
    isDefaultExpanded,
    hasEnoughMemos,
    fetchRecommendedMemos,
    markAsNotRelated,
    markAsRelated,
  }
}

export type RelatedMemos = ReturnType<typeof useRelatedMemos>
