import 'dayjs/locale/zh-cn'
import 'dayjs/locale/zh-tw'
import { localeContextKey } from 'element-plus/es/hooks/use-locale/index.mjs'
import en from 'element-plus/es/locale/lang/en.mjs'
import simplified from 'element-plus/es/locale/lang/zh-cn.mjs'
import traditional from 'element-plus/es/locale/lang/zh-tw.mjs'
import { type App, computed } from 'vue'
import type { Language } from '@common/texts/define'

const LOCALES: Record<Language, typeof en> = { zh: simplified, en, 'zh-TW': traditional }

/** Lets the pieces of Element Plus speak the page's language, also when that changes. */
export function speakPageLanguage(app: App) {
  const language = () => (app.config.globalProperties.$i18n as { locale: Language } | undefined)?.locale
  app.provide(
    localeContextKey,
    computed(() => LOCALES[language() ?? 'zh']),
  )
}
