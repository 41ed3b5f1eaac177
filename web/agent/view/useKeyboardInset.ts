/**
 * Keeps a chat that fills a phone's page above its keyboard. How much the keyboard covers is known from the phone
 * app, or else from the visual viewport, or else, where Android tells neither, by an estimate.
 */
import { onBeforeUnmount, onMounted } from 'vue'
import { isNativeAppWebview } from '@web/services'

declare global {
  interface Window {
    /** The phone app calls it with the height of its keyboard. */
    __kovraSetKeyboardInset?: (height: unknown) => void
  }
}

/** Less than this is no keyboard. */
const LEAST_INSET_PX = 60
const ESTIMATE = { share: 0.42, leastPx: 240, mostPx: 420, delayMs: 400, afterTouchMs: 1000 }

const isAndroidLike = () => /Android|OpenHarmony|ArkWeb/i.test(navigator.userAgent)

function publish(name: string, pixels: number | undefined): void {
  document.documentElement.style.setProperty(name, pixels === undefined ? '' : `${Math.round(pixels)}px`)
}

function lock(visible: { height: number; offsetTop: number } | null): void {
  publish('--app-visual-viewport-height', visible?.height)
  publish('--app-visual-viewport-top', visible?.offsetTop)
  document.documentElement.classList.toggle('app-vv-locked', visible !== null)
}

export function useKeyboardInset(fieldSelector: string): void {
  const listening = new AbortController()
  let reported = 0
  let estimated = 0
  let touchedAt = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  const isField = (target: unknown) => target instanceof Element && target.closest(fieldSelector) !== null
  const heights = () => [innerHeight, window.visualViewport?.height ?? 0]

  function refresh(): void {
    const seen = window.visualViewport
    const isCovered =
      seen && isAndroidLike() && innerHeight - seen.height > Math.max(120, Math.round(innerHeight / 5))
    const above = (inset: number) => ({ height: innerHeight - inset, offsetTop: 0 })
    publish('--app-viewport-height', isAndroidLike() && isNativeAppWebview() ? innerHeight : undefined)
    if (reported > LEAST_INSET_PX) lock(above(reported))
    else lock(isCovered ? seen : estimated ? above(estimated) : null)
  }

  function report(height: unknown): void {
    reported = Number.isFinite(Number(height)) ? Math.max(0, Number(height)) : 0
    if (reported) estimated = 0
    refresh()
  }

  function onFocusChange({ type, target }: FocusEvent): void {
    if (!isField(target)) return
    clearTimeout(timer)
    estimated = 0
    refresh()
    if (
      type !== 'focusin' ||
      !/Android/i.test(navigator.userAgent) ||
      Date.now() - touchedAt > ESTIMATE.afterTouchMs
    )
      return
    const before = heights()
    timer = setTimeout(() => {
      const hasMadeRoom = heights().some(
        (height, place) => Math.abs(height - before[place]!) > LEAST_INSET_PX,
      )
      if (reported || hasMadeRoom) return
      estimated = Math.min(
        ESTIMATE.mostPx,
        Math.max(ESTIMATE.leastPx, Math.round(innerHeight * ESTIMATE.share)),
      )
      refresh()
    }, ESTIMATE.delayMs)
  }

  onMounted(() => {
    const options = { signal: listening.signal, capture: true, passive: true }
    window.__kovraSetKeyboardInset = report
    window.addEventListener('resize', refresh, options)
    window.visualViewport?.addEventListener('resize', refresh, options)
    window.visualViewport?.addEventListener('scroll', refresh, options)
    document.addEventListener('touchstart', () => (touchedAt = Date.now()), options)
    document.addEventListener('focusin', onFocusChange, options)
    document.addEventListener('focusout', onFocusChange, options)
    refresh()
  })
  onBeforeUnmount(() => {
    if (window.__kovraSetKeyboardInset === report) delete window.__kovraSetKeyboardInset
    listening.abort()
    clearTimeout(timer)
    lock(null)
    publish('--app-viewport-height', undefined)
  })
}
