/**
 * What a feature needs to fill a tab of the settings sheet. The sheet draws the title row and scrolls; a pane is
 * the content alone, and is made anew each time its tab is chosen. A tab that nobody fills is not shown.
 */
import { inject, type InjectionKey, onScopeDispose, watchEffect } from 'vue'
import type { LoadView } from './features'

export interface SettingsPane {
  load: LoadView
  /** What several features bring to one tab stands one below the other, a lower order first. */
  order?: number
  /**
   * Makes it one segment of its tab instead, with the key of its label: `{ name: 'export', text: … }` is opened
   * by "data.export". All segments are alive, and one is seen.
   */
  section?: { name: string; text: string }
  /** For a tab that the sheet doesn't know: the key of its label, and its icon. It stands last. */
  newTab?: { text: string; icon: string }
}

/** A page inside a pane: it has a title of its own and a back arrow, and the rest of the tab makes room. */
export interface SettingsSubPage {
  title: string
  back: () => void
  /** A cross in place of the arrow, for a page that can't be seen again. */
  leftIcon?: 'close'
  /** A text button at the right of the title. */
  button?: { label: string; disabled?: boolean; run: () => void }
}

export interface SettingsPaneContext {
  /** What followed the point when the sheet was opened: "settings" of "ai.settings". */
  initialSection: () => string
  /** Closes the whole sheet. */
  close: () => void
  navigateTab: (tab: string) => void
  showSubPage: (page: SettingsSubPage | null) => void
}

export const settingsPaneContext: InjectionKey<SettingsPaneContext> = Symbol('settings pane')

export function useSettingsPane(): SettingsPaneContext {
  const context = inject(settingsPaneContext)
  if (!context) throw new Error('Only a pane of the settings sheet has this context')
  return context
}

/** `useSettingsSubPage(() => (chosen.value ? { title: chosen.value.name, back } : null))` */
export function useSettingsSubPage(page: () => SettingsSubPage | null): void {
  const { showSubPage } = useSettingsPane()
  watchEffect(() => showSubPage(page()))
  onScopeDispose(() => showSubPage(null))
}
