/*
 * Carries the font settings of the app store over to the root element within one `watchEffect`, so
 * that a change of any runs it again: the family as a CSS variable, size and line height as
 * classes.
 */
import { watchEffect } from 'vue'
import { useAppStore } from '@web/store'

const SYSTEM = 'system-ui, -apple-system, BlinkMacSystemFont, "Segoe UI", Roboto, "Helvetica Neue"'

const familiesFor = (platform: string): Record<string, string> => ({
  system: /mac/i.test(platform)
    ? `"PingFang SC", ${SYSTEM}, "Microsoft YaHei", sans-serif`
    : /win/i.test(platform)
      ? `"Microsoft YaHei", ${SYSTEM}, sans-serif`
      : `"PingFang SC", "Microsoft YaHei", ${SYSTEM}, sans-serif`,
  LXGWWenKai: `"LXGWWenKai", ${SYSTEM}, "PingFang SC", "Microsoft YaHei", sans-serif`,
})

const SIZES = [13, 14, 15, 16, 20, 24, 28, 32]
const LINE_HEIGHTS: Record<number, string> = {
  1.6: 'line-height-sm',
  1.8: 'line-height-md',
  2: 'line-height-lg',
}

/** Keeps the page in the font that the user chose, and the text of memos in its size and line height. */
export function followFont(): void {
  const app = useAppStore()
  const families = familiesFor(navigator.platform)
  watchEffect(() => {
    const { style, classList } = document.documentElement
    // A name that is not in the table clears the variable, so that no earlier choice lingers.
    const family = families[app.font]
    if (family) style.setProperty('--font-default', family)
    else style.removeProperty('--font-default')

    // Only classes of these two kinds come off; others on the root element stay. Size 16 with line
    // height 1.8 adds "font-16 line-height-md", size 17 no size class.
    const others = [...classList].filter((name) => !/^(font-\d+|line-height-.+)$/.test(name))
    const size = SIZES.includes(app.fontSize) ? [`font-${app.fontSize}`] : []
    const lineHeight = LINE_HEIGHTS[app.lineHeight]
    classList.value = [...others, ...size, ...(lineHeight ? [lineHeight] : [])].join(' ')
  })
}
