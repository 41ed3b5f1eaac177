import { onUnmounted } from 'vue'
import { applyDarkMode, isDarkFor } from '@web/shell/theme'
import { useRootStore } from '@web/store'

/**
 * A visitor has chosen no theme: their page begins in the system's, and its bars are black in the dark. The
 * user's theme, if there is one, comes back with the next page.
 */
export function useSystemTheme(): void {
  const root = useRootStore()
  const system = window.matchMedia('(prefers-color-scheme: dark)')
  const apply = () => applyDarkMode(system.matches, '#000000')
  const follow = () => root.theme === 'auto' && apply()
  if (system.matches) apply()
  system.addEventListener('change', follow)
  onUnmounted(() => {
    system.removeEventListener('change', follow)
    applyDarkMode(isDarkFor(root.theme))
  })
}
