import { watchEffect } from 'vue'
import { useRootStore } from '@web/store'

export type ThemeMode = 'auto' | 'light' | 'dark'

const systemScheme = () => window.matchMedia('(prefers-color-scheme: dark)')

export const isDarkFor = (mode: ThemeMode): boolean =>
  mode === 'auto' ? systemScheme().matches : mode === 'dark'

/** Without the attribute a page counts as light; system bars follow the page's colour. */
export function applyDarkMode(isDark: boolean, darkBars = '#252729'): void {
  document.documentElement.dataset.theme = isDark ? 'dark' : 'light'
  document.body.classList.toggle('dark_mode', isDark)
  let colour = document.querySelector<HTMLMetaElement>('meta[name="theme-color"]')
  if (!colour) {
    colour = document.createElement('meta')
    colour.name = 'theme-color'
    document.head.append(colour)
  }
  colour.content = isDark ? darkBars : '#fafafa'
}

/** Keeps the page in the user's theme, and "auto" in that of the system. */
export function followTheme(): void {
  const root = useRootStore()
  const apply = () => applyDarkMode(isDarkFor(root.theme))
  watchEffect(apply)
  systemScheme().addEventListener('change', apply)
}
