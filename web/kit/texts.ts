import aiGeneratedDisclaimer from '@common/texts/aiGeneratedDisclaimer'
import common from '@common/texts/common'
import { messagesOf } from '@common/texts/define'
import kit from '@common/texts/kit'
import { pageContext } from './pageContext'

type KitTextKey =
  | `common.${keyof typeof common.texts}`
  | `kit.${keyof typeof kit.texts}`
  | 'components.aiGeneratedDisclaimer.text'

const chinese = messagesOf([common, kit, aiGeneratedDisclaimer], 'zh')

/**
 * A text of the kit's own in the page's language, for components and plain code alike. Where no page
 * runs, in the test of a single component, it is the Chinese one.
 */
export function kitText(key: KitTextKey): string {
  const translate = pageContext()?.config.globalProperties.$t as ((key: string) => string) | undefined
  if (translate) return translate(key)
  const found = key
    .split('.')
    .reduce(
      (place, name) => (typeof place === 'object' ? (place[name] ?? key) : place),
      chinese as typeof chinese | string,
    )
  return String(found)
}
