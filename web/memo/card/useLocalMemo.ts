import { shallowRef, watch } from 'vue'
import { isLive, type MemoRecord } from '@web/data'
import { useBusEvents } from '@web/services'

/** A deleted memo is not listed below those it was linked with. */
const withLiveLinks = (memo: MemoRecord): MemoRecord => ({
  ...memo,
  linked_memos: (memo.linked_memos ?? []).filter(isLive),
  backlinked_memos: (memo.backlinked_memos ?? []).filter(isLive),
})

/**
 * The card's own copy of its memo. It takes over changes as the data layer announces them, without waiting for
 * the list to load anew; a new record from the list replaces it, and `onReplaced` hears of that.
 */
export function useLocalMemo(memo: () => MemoRecord | undefined, onReplaced: () => void) {
  const localMemo = shallowRef<MemoRecord>()

  function updateLocalMemo(next: MemoRecord | undefined) {
    if (next) localMemo.value = withLiveLinks(next)
  }
  const change = (changes: Partial<MemoRecord>) => updateLocalMemo({ ...localMemo.value!, ...changes })

  updateLocalMemo(memo())
  watch(memo, (next) => {
    updateLocalMemo(next)
    onReplaced()
  })

  useBusEvents({
    'memo-updated'(changed) {
      const slug = localMemo.value?.slug
      // The service gives a memo another slug than it was written with.
      if (slug && (changed.slug === slug || changed.fake_slug === slug)) change(changed)
    },
  })

  return { localMemo, change }
}
