import { useSnackbar } from '@web/kit'
import { host } from '@web/services'
import { translate } from './i18n'

/** Keys that arrive while a page loads are lost. */
const LEAST_REST_MS = 1500
/** A page that fails right after its start must not go round in a circle. */
const LEAST_PAGE_LIFE_MS = 5000

let isDue = false

/**
 * Loads the page anew as soon as nobody types in it. What was being written is there again, as a draft. A browser's user
 * does it: after kovra was closed, another program at its port would get all that the page keeps.
 */
export function startAnew(): void {
  if (isDue) return
  isDue = true
  if (host.kind === 'browser') {
    const message = translate('services.loadAgain')
    useSnackbar().show({ message, type: 'error', duration: 0, closable: true })
    return
  }
  let isComposing = false
  let timer: ReturnType<typeof setTimeout>
  function waitForRest() {
    clearTimeout(timer)
    if (isComposing) return
    const delay = Math.max(LEAST_REST_MS, LEAST_PAGE_LIFE_MS - performance.now())
    timer = setTimeout(() => location.reload(), delay)
  }
  // Who has just come to the window is about to type.
  for (const type of ['focus', 'input', 'compositionstart', 'compositionend'])
    window.addEventListener(
      type,
      (event) => {
        if (event instanceof CompositionEvent) isComposing = type === 'compositionstart'
        waitForRest()
      },
      true,
    )
  waitForRest()
}
