import { computed, onScopeDispose, shallowRef, watch, type ComputedRef } from 'vue'

const CHARACTER_MS = 5
/** The more is waiting, the faster it goes: typing never falls further behind than about this. */
const LONGEST_LAG_MS = 1000

const isSecondHalf = (text: string, index: number) => /[\uDC00-\uDFFF]/.test(text[index] ?? '')

/** The beginning of a growing text, a little longer in each frame. Without `isTyping` it is the whole text. */
export function useTypewriter(text: () => string, isTyping: () => boolean): ComputedRef<string> {
  const length = shallowRef(0)
  let frame = 0

  function typeSince(before: number) {
    frame = requestAnimationFrame(() => {
      const now = performance.now()
      const whole = text()
      const perMs = Math.max(1 / CHARACTER_MS, (whole.length - length.value) / LONGEST_LAG_MS)
      const end = Math.min(whole.length, length.value + Math.ceil((now - before) * perMs))
      length.value = isSecondHalf(whole, end) ? end + 1 : end
      frame = 0
      if (length.value < whole.length && isTyping()) typeSince(now)
    })
  }

  watch(
    [text, isTyping],
    ([whole, types]) => {
      length.value = Math.min(length.value, whole.length)
      if (types && !frame && length.value < whole.length) typeSince(performance.now())
    },
    { immediate: true },
  )
  onScopeDispose(() => cancelAnimationFrame(frame))
  return computed(() => (isTyping() ? text().slice(0, length.value) : text()))
}
