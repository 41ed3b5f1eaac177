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
  const memos = shallowRef<readonly MemoRecord[]>([])
  const currentMemo = shallowRef<MemoRecord | null>(null)
  const currentMemoIndex = shallowRef(-1)
  const multiSelect = shallowRef(false)
  const selectedMemos = shallowRef<readonly MemoRecord[]>([])
  const memoFromFilter = shallowRef<MemoFromFilter>(null)

  const ClearSelectedMemos = () => void (selectedMemos.value = [])
  const AddSelectedMemo = (memo: MemoRecord) => void (selectedMemos.value = [...selectedMemos.value, memo])
  const RemoveSelectedMemo = ({ slug }: Pick<MemoRecord, 'slug'>) =>
    void (selectedMemos.value = selectedMemos.value.filter((selected) => selected.slug !== slug))

  function resetState() {
    memos.value = []
    currentMemo.value = null
    currentMemoIndex.value = -1
    memoFromFilter.value = null
  }

  return {
    memos,
    currentMemo,
    currentMemoIndex,
    multiSelect,
    selectedMemos,
    memoFromFilter,

    SetMemos: (list: readonly MemoRecord[]) => void (memos.value = list),
    AppendMemos: (list: readonly MemoRecord[]) => void (memos.value = [...memos.value, ...list]),
    setCurrentMemo: (memo: MemoRecord | null) => void (currentMemo.value = memo),
    setCurrentMemoIndex: (index: number) => void (currentMemoIndex.value = index),

    /** Leaving the multi-selection empties it. */
    SetMultiSelect(isOn: boolean) {
      multiSelect.value = isOn
      if (!isOn) ClearSelectedMemos()
    },
    SetSelectedMemos: (list: readonly MemoRecord[]) => void (selectedMemos.value = list),
    AddSelectedMemo,
    RemoveSelectedMemo,
    ToggleMemoSelection(memo: MemoRecord) {
      if (selectedMemos.value.some(({ slug }) => slug === memo.slug)) RemoveSelectedMemo(memo)
      else AddSelectedMemo(memo)
    },
    ClearSelectedMemos,

    setMemoFromFilter: (filter: MemoFromFilter) => void (memoFromFilter.value = filter),
    clearMemoFromFilter: () => void (memoFromFilter.value = null),

    /** Leaves the multi-selection alone. */
    resetState,
    $reset() {
      resetState()
      multiSelect.value = false
      ClearSelectedMemos()
    },
  }
})
