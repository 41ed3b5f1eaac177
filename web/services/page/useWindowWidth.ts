import { computed, onMounted, onUnmounted, ref } from 'vue'

/** The width of the window, for views that are built differently on a narrow one. */
export function useWindowWidth(breakpoint = 768) {
  const windowWidth = ref(window.innerWidth)
  const update = () => (windowWidth.value = window.innerWidth)
  onMounted(() => window.addEventListener('resize', update))
  onUnmounted(() => window.removeEventListener('resize', update))
  return { windowWidth, isMobile: computed(() => windowWidth.value <= breakpoint) }
}
