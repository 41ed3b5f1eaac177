import { computed, ref } from 'vue'
import { useListener } from './useListener'

/** The width of the window, for views that are built differently on a narrow one. */
export function useWindowWidth(breakpoint = 768) {
  const windowWidth = ref(window.innerWidth)
  const update = () => (windowWidth.value = window.innerWidth)
  useListener(window, 'resize', update)
  return { windowWidth, isMobile: computed(() => windowWidth.value <= breakpoint) }
}
