import { ref } from 'vue'
import { keyCodeToName } from '@common/hotkeys'
import { isMac, useListener } from '@web/services'

/** True from when the user opens the browser's own search until they are back in the page. */
export function usePageSearch() {
  const isSearching = ref(false)
  function onKeydown({ key, keyCode, ctrlKey, metaKey }: KeyboardEvent) {
    if (key === 'Control' || key === 'Meta') return
    isSearching.value = keyCodeToName(keyCode) === 'F' && (isMac() ? metaKey : ctrlKey)
  }
  const onPointerdown = () => (isSearching.value = false)
  useListener(window, 'keydown', onKeydown)
  useListener(window, 'pointerdown', onPointerdown)
  return isSearching
}
