import { onBeforeUnmount, type ShallowRef, watch } from 'vue'
import { openSurface, type Surface } from './surfaceStack'

type SurfaceOptions = Omit<Surface, 'element' | 'returnFocusTo'> & {
  isOpen: () => boolean
  element: Readonly<ShallowRef<HTMLElement | null>>
  returnFocusTo?: () => Element | null | undefined
}

/** Makes a component one of the surfaces over the page, for as long as it is open and drawn. */
export function useSurface({ isOpen, element, returnFocusTo, ...surface }: SurfaceOptions) {
  let close: (() => void) | undefined
  const leave = () => {
    close?.()
    close = undefined
  }
  watch(
    () => (isOpen() ? element.value : null),
    (drawn) => {
      leave()
      if (drawn) close = openSurface({ ...surface, element: drawn, returnFocusTo: returnFocusTo?.() ?? null })
    },
    { immediate: true, flush: 'post' },
  )
  onBeforeUnmount(leave)
}
