/** The tabs of the settings, in their groups. Features fill them. */
import { features, settingsPanesOf } from '@web/shell/features'

export interface SettingsTab {
  key: string
  /** Key of the label. */
  text: string
  icon: string
}

export const DEFAULT_TAB = 'account'

const TAB_GROUPS = [
  ['account', 'device'],
  ['preference', 'shortcut'],
  ['review', 'ai', 'connect'],
  ['data', 'experimental'],
]

const knownTab = (key: string): SettingsTab => ({
  key,
  text: `components.sheetPages.settings.tabs.${key}`,
  icon: `settings-${key}`,
})

export function tabGroups(): SettingsTab[][] {
  const added = features
    .flatMap((feature) => Object.entries(feature.settingsPanes ?? {}))
    .flatMap(([key, { newTab }]) => (newTab ? { key, ...newTab } : []))
  return [...TAB_GROUPS.map((keys) => keys.map(knownTab)), added]
    .map((tabs) => tabs.filter(({ key }) => settingsPanesOf(key).length > 0))
    .filter((tabs) => tabs.length > 0)
}

/** "data.export" is the section "export" of the tab "data". */
export function parseTabTarget(target: string) {
  const [tab = '', section = ''] = target.split('.')
  return { tab, section }
}
