import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import type { MemoRecord } from '@web/data'

/** Null for all memos. */
export type MemoFromFilter = null | 'ai' | 'api' | 'paste' | 'human'

/**
 * What the memo lists, the bar of the multi-selection and the export share. Lists are replaced, never
 * changed in place: a selection can hold every memo there is, and watching each one would be slow.
 */
export const useMemoListStore = defineStore('memoList', () => {
  const multiSelect = shallowRef(false)
  const selectedMemos = shallowRef<readonly MemoRecord[]>([])
  const memoFromFilter = shallowRef<MemoFromFilter>(null)
  /** A card of the list holds an editor. */
  const hasEditedCard = shallowRef(false)

  /** Leaving the multi-selection empties it. */
  function SetMultiSelect(isOn: boolean) {
    multiSelect.value = isOn
    if (!isOn) selectedMemos.value = []
  }

  return {
    multiSelect,
    selectedMemos,
    memoFromFilter,
    hasEditedCard,

    SetMultiSelect,
    SetSelectedMemos: (list: readonly MemoRecord[]) => void (selectedMemos.value = list),
    ToggleMemoSelection(memo: MemoRecord) {
      const others = selectedMemos.value.filter(({ slug }) => slug !== memo.slug)
      selectedMemos.value = others.length < selectedMemos.value.length ? others : [...others, memo]
    },
    setMemoFromFilter: (filter: MemoFromFilter) => void (memoFromFilter.value = filter),

    $reset() {
      SetMultiSelect(false)
      memoFromFilter.value = null
    },
  }
})
