import { onScopeDispose, type Ref, watch } from 'vue'
import { useAppStore, useRootStore } from '@web/store'

/** Focus mode dims everything but the memo that is written; other views read from the store which one that is. */
export function useFocusMode(memoSlug = '', isFocused: Ref<boolean>): void {
  const root = useRootStore()
  const app = useAppStore()

  watch([isFocused, () => app.zenMode], ([hasFocus, isOn], [hadFocus, wasOn]) => {
    if (hasFocus && isOn) {
      root.setFocused(true)
      root.setEditMemoSlug(memoSlug)
    } else if (hadFocus) root.setFocused(false)
    // Only the end of the mode forgets the memo: a click beside the text does not.
    if (wasOn && !isOn && (hasFocus || root.editMemoSlug === memoSlug)) root.setEditMemoSlug('')
  })
  // An editor that goes away with the focus, as after a save by key, hears no "blur".
  onScopeDispose(() => isFocused.value && root.setFocused(false))
}
