import { computed } from 'vue'
import { ApiClient, RequestError } from '@web/services'
import { pageStorage } from '../pageStorage'
import { trackChoices } from './choices'
import { settingsCache, type RootState } from './state'

/** One setting that the service keeps for the user. */
export interface UserSetting {
  type: number
  value: unknown
}

/** All are switches, but for the one text. */
export const UserSettingType = {
  /** Pictures are uploaded as they are. */
  ORIGINAL_COMPRESS: 1002,
  /** Long memos are folded in lists. */
  MEMO_TOGGLE: 1003,
  /** WeChat confirms each memo that was sent through it. */
  WECHAT_INPUT_NOTIFY: 1005,
  /** Related memos are switched on. */
  ZIVO_ENABLED: 1006,
  /** The text "About me", by which the AI knows the user. */
  AI_INFO_TITLE: 1010,
  /** The user agreed to what AI does with their memos. */
  AI_AGREEMENT: 1013,
  /** The one switch of all AI features. */
  AI_MASTER: 1014,
} as const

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

  function put(setting: UserSetting) {
    const isSame = ({ type }: UserSetting) => Number(type) === Number(setting.type)
    const settings = state.user_settings
    setUserSettings(
      settings.some(isSame)
        ? settings.map((known) => (isSame(known) ? setting : known))
        : [...settings, setting],
    )
  }

  const choices = trackChoices<number>()

  /** The service has this setting now. */
  function setUserSetting(setting: UserSetting) {
    choices.save(Number(setting.type))()
    put(setting)
  }

  // The AI switch and the consent hold in every window, whichever one they were changed in.
  pageStorage.onOtherWindowChange((key) => {
    const cache = state.me?.id ? settingsCache(state.me.id) : null
    if (cache && key === cache.key && pageStorage.get(key) !== null) state.user_settings = cache.read()
  })

  /** A switch that was never set is off. */
  const isUserSettingOn = (type: number) => Number.parseInt(textOf(type) ?? '', 10) === 1

  return {
    isUserSettingOn,
    aboutMe: computed(() => textOf(UserSettingType.AI_INFO_TITLE) ?? ''),
    /** Pictures are made smaller only for those who have switched originals off. */
    keepsOriginalPictures: computed(
      () =>
        textOf(UserSettingType.ORIGINAL_COMPRESS) === undefined ||
        isUserSettingOn(UserSettingType.ORIGINAL_COMPRESS),
    ),
    zivoEnabled: computed(() => isUserSettingOn(UserSettingType.ZIVO_ENABLED)),
    /** Gates every AI feature. */
    aiEnabled: computed(() => (textOf(UserSettingType.AI_MASTER) ?? '1') === '1'),
    aiAgreementConfirmed: computed(() => textOf(UserSettingType.AI_AGREEMENT) === '1'),

    setUserSettings,
    setUserSetting,

    /**
     * The setting changes here only once the service has it, so a switch that shows it falls back by itself.
     * Rejects otherwise; the user has been told by then.
     */
    async saveUserSetting(type: number, value: unknown): Promise<UserSetting> {
      const isText = type === UserSettingType.AI_INFO_TITLE
      const isNewest = choices.save(type)
      const outcome = await ApiClient.post<UserSetting>('/user_setting/', {
        type,
        value: isText ? String(value) : Number(Boolean(value)),
      })
      const isShown = isNewest()
      if (outcome.kind !== 'done') throw new RequestError(outcome, 'Failed to update setting')
      if (isShown) put(outcome.data)
      return outcome.data
    },

    /** Without an answer, what this device knows of the user's settings stays in force. */
    async loadUserSettings() {
      const userId = state.me?.id
      const isOutdated = choices.read()
      const outcome = await ApiClient.get<UserSetting[]>('/user_setting/mine', {}, { silent: 'failures' })
      if (outcome.kind === 'done' && Array.isArray(outcome.data)) {
        const chosen = state.user_settings.filter(({ type }) => isOutdated(Number(type)))
        setUserSettings(outcome.data)
        chosen.forEach(put)
      } else if (userId && state.user_settings.length === 0)
        state.user_settings = settingsCache(userId).read()
      return outcome
    },
  }
}
