import { computed } from 'vue'
import { ApiClient } from '@web/services'
import { settingsCache, type RootState } from './state'

/** One setting that the service keeps for the user. */
export interface UserSetting {
  type: number
  value: unknown
}

/** The types that the whole client reads. Views know those of their own. */
const SettingType = {
  /** Related memos are switched on. */
  relatedMemos: 1006,
  /** The user agreed to what AI does with their memos. */
  aiAgreement: 1013,
  /** The one switch of all AI features. */
  aiMaster: 1014,
}

export function userSettingsPart(state: RootState) {
  // The service sends types and values as numbers or as text.
  const textOf = (type: number) => {
    const setting = state.user_settings.find((candidate) => Number(candidate.type) === type)
    return setting && String(setting.value)
  }

  function setUserSettings(settings: UserSetting[]) {
    state.user_settings = settings
    if (state.me?.id) settingsCache(state.me.id).write(settings)
  }

  return {
    zivoEnabled: computed(() => Number.parseInt(textOf(SettingType.relatedMemos) ?? '', 10) === 1),
    /** Gates every AI feature. */
    aiEnabled: computed(() => (textOf(SettingType.aiMaster) ?? '1') === '1'),
    aiAgreementConfirmed: computed(() => textOf(SettingType.aiAgreement) === '1'),

    setUserSettings,
    setUserSetting(setting: UserSetting) {
      const isSame = ({ type }: UserSetting) => Number(type) === Number(setting.type)
      const settings = state.user_settings
      setUserSettings(
        settings.some(isSame)
          ? settings.map((known) => (isSame(known) ? setting : known))
          : [...settings, setting],
      )
    },

    /** Without an answer, what this device knows of the user's settings stays in force. */
    async loadUserSettings() {
      const userId = state.me?.id
      const outcome = await ApiClient.get<UserSetting[]>('/user_setting/mine', {}, { silent: 'failures' })
      if (outcome.kind === 'done' && Array.isArray(outcome.data)) setUserSettings(outcome.data)
      else if (userId && state.user_settings.length === 0) state.user_settings = settingsCache(userId).read()
      return outcome
    },
  }
}
