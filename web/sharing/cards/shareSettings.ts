/** What the user has chosen for share cards on this device. */
import { reactive, watch } from 'vue'
import { asNumber, storedValue, type StoredFormat } from '@web/store'

/** A value that nobody understands shows nothing of the user. */
const asSwitch: StoredFormat<boolean> = { read: (text) => text === null || text === 'true', write: String }

const style = storedValue('memoShareIndex', asNumber(1))
const switches = {
  includeStat: storedValue('memoShareIncludeStat', asSwitch),
  includeLogo: storedValue('memoShareIncludeLogo', asSwitch),
  includeTag: storedValue('memoShareIncludeTag', asSwitch),
}

export type ShareSwitch = keyof typeof switches
export const SHARE_SWITCHES = Object.keys(switches) as ShareSwitch[]

export type ShareCardSettings = { style: number } & Record<ShareSwitch, boolean>

export function useShareCardSettings(): ShareCardSettings {
  const settings = reactive({
    style: style.read(),
    includeStat: switches.includeStat.read(),
    includeLogo: switches.includeLogo.read(),
    includeTag: switches.includeTag.read(),
  })
  watch(() => settings.style, style.write, { immediate: true })
  for (const name of SHARE_SWITCHES) watch(() => settings[name], switches[name].write)
  return settings
}
