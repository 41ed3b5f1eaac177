/** The phone app shows some pages in a sheet of its own, which is lower than the screen. */
import { isNativeAppWebview, mergeQuery } from '@web/services'

export function isSheetPopup({
  dialog,
  source,
  hide_menu,
  platform = '',
}: Record<string, string | undefined>): boolean {
  if (dialog === '1') return true
  return (
    source === 'feedback' && (isNativeAppWebview() || hide_menu === '1' || /ios|^android$/i.test(platform))
  )
}

export function followSheetPopup(): void {
  const { classList, style } = document.documentElement
  function apply() {
    const isPopup = classList.toggle('is-app-sheet-popup', isSheetPopup(mergeQuery(location.href, {})))
    style.setProperty('--sheet-viewport-height', isPopup ? '100%' : null)
  }
  apply()
  for (const name of ['resize', 'orientationchange', 'popstate']) window.addEventListener(name, apply)
}
