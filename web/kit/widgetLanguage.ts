import 'dayjs/locale/zh-cn'
import 'dayjs/locale/zh-tw'
import { localeContextKey } from 'element-plus/es/hooks/use-locale/index.mjs'
import en from 'element-plus/es/locale/lang/en.mjs'
import simplified from 'element-plus/es/locale/lang/zh-cn.mjs'
import traditional from 'element-plus/es/locale/lang/zh-tw.mjs'
import { type App, computed } from 'vue'
import type { Language } from '@common/texts/define'

/** In the table of months each shows the name that screen readers are told, so that it can be chosen by voice. */
function withFullMonthNames(locale: typeof en): typeof en {
  const { datepicker } = locale.el
  const fullName = (month: number) => datepicker[`month${month}` as 'month1']
  const months = Object.fromEntries(
    Object.keys(datepicker.months).map((key, index) => [key, fullName(index + 1)]),
  )
  return {
    ...locale,
    el: { ...locale.el, datepicker: { ...datepicker, months: { ...datepicker.months, ...months } } },
  }
}

const LOCALES: Record<Language, typeof en> = {
  zh: withFullMonthNames(simplified),
  en: withFullMonthNames(en),
  'zh-TW': withFullMonthNames(traditional),
}

/** Lets the pieces of Element Plus speak the page's language, also when that changes. */
export function speakPageLanguage(app: App) {
  const language = () => (app.config.globalProperties.$i18n as { locale: Language } | undefined)?.locale
  app.provide(
    localeContextKey,
    computed(() => LOCALES[language() ?? 'zh']),
  )
}
