import { computed, onBeforeUnmount, ref } from 'vue'

/** Whether the user is at this window: it has the focus, or the pointer is over it. Otherwise it keeps quiet. */
export function useWindowFocus() {
  const focused = ref(document.hasFocus())
  const hovered = ref(false)
  const page = document.documentElement
  const listening = new AbortController()
  const { signal } = listening

  window.addEventListener('focus', () => (focused.value = true), { signal })
  window.addEventListener('blur', () => (focused.value = hovered.value = false), { signal })
  // A window that comes up under a resting pointer hears no "enter".
  for (const name of ['pointerenter', 'pointermove'])
    page.addEventListener(name, () => (hovered.value = true), { signal })
  page.addEventListener('pointerleave', () => (hovered.value = false), { signal })
  onBeforeUnmount(() => listening.abort())

  return { focused, hovered, inactive: computed(() => !focused.value && !hovered.value) }
}
