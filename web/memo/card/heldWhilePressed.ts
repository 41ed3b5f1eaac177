import { shallowRef, watch } from 'vue'

/**
 * A click is lost when what it hits is drawn anew between the press and the release of the button. Whoever comes back
 * to the window with a click on a memo presses just as the news of other devices arrive. So the text waits for the release.
 */
export function heldWhilePressed<Value>(value: () => Value) {
  const shown = shallowRef(value())
  let isPressed = false
  function follow() {
    if (!isPressed) shown.value = value()
  }
  watch(value, follow)

  function release() {
    for (const end of ENDS) removeEventListener(end, release, true)
    // The click comes after this event.
    setTimeout(() => {
      isPressed = false
      follow()
    })
  }
  return {
    shown,
    press() {
      isPressed = true
      for (const end of ENDS) addEventListener(end, release, true)
    },
  }
}

const ENDS = ['pointerup', 'pointercancel'] as const
