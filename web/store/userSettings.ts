/** One setting that the service keeps for the user. */
export interface UserSetting {
  type: number
  value: unknown
}

/** The types that the whole client reads; views name those of their own. */
export const SettingType = {
  /** Related memos are switched on. */
  relatedMemos: 1006,
  /** The user agreed to what AI does with their memos. */
  aiAgreement: 1013,
  /** The one switch of all AI features. */
  aiMaster: 1014,
} as const

// The service sends types and values as numbers or as text.
export const settingOf = (settings: readonly UserSetting[], type: number): unknown =>
  settings.find((setting) => Number(setting.type) === type)?.value
