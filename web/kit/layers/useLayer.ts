import { onBeforeUnmount, shallowRef, watch } from 'vue'
import {
  type LayerLevel,
  raisePopupZIndex,
  releaseLayerZIndex,
  reserveLayerZIndex,
  zIndexAbovePopups,
} from './layerManager'

/**
 * The z-index of a surface that is shown and hidden again: a new one above everything else each time it
 * opens, and 0 while it holds none. `onLeave` gives the key back, at once or after an animation.
 */
export function useLayer(key: string, isOpen: () => boolean, floor: () => LayerLevel) {
  const zIndex = shallowRef(0)
  const release = () => {
    if (zIndex.value) releaseLayerZIndex(key)
    zIndex.value = 0
  }
  watch(
    isOpen,
    (shown) => {
      if (!shown) return release()
      zIndex.value = reserveLayerZIndex(key, floor())
      // A pop-up or a question that is open may lie above all the layers taken so far.
      if (zIndex.value < zIndexAbovePopups()) zIndex.value = reserveLayerZIndex(key, zIndexAbovePopups())
      raisePopupZIndex(zIndex.value)
    },
    { immediate: true, flush: 'sync' },
  )
  onBeforeUnmount(release)
  return zIndex
}
