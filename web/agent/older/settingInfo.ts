/*
 * Keeps the model and the two numbers the older chat sends with its questions, and offers the
 * names of the models.
 */
import { isNumber, isRecord, isText } from '@common/checks'
import { asJson, storedValue } from '@web/store'

export type SettingInfo = Record<'temperature' | 'relevance', number> & Record<'model', string>

export const legacyChatModels = [
  'dashscope.qwen-plus',
  'baichuan.baichuan3-turbo',
  'baichuan.baichuan3-turbo-128k',
  'deepseek.deepseek-chat',
  'minimax.abab6-5s-chat',
  'ark.doubao-pro-32k',
  'ark.doubao-pro-128k',
  'ark.doubao-lite-32k',
  'ark.doubao-lite-128k',
  'yi.yi-large-turbo',
  'yi.yi-medium',
  'yi.yi-medium-200k',
]

/**
 * Tests the kinds of the fields, not their ranges or whether legacyChatModels lists the model.
 */
const isSettingInfo = (value: unknown): value is SettingInfo =>
  isRecord(value) && isText(value.model) && isNumber(value.temperature) && isNumber(value.relevance)

export const storedSettingInfo = storedValue(
  'settingInfo',
  asJson(isSettingInfo, () => ({ model: 'ark.doubao-pro-32k', temperature: 0.5, relevance: 0.6 })),
)
