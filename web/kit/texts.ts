import common from '@common/texts/common'
import kit from '@common/texts/kit'
import { pageContext } from './pageContext'

const sections = { common: common.texts, kit: kit.texts }

type KitTextKey = `common.${keyof typeof common.texts}` | `kit.${keyof typeof kit.texts}`

/**
 * A text of the kit's own in the page's language, for components and plain code alike. Where no page
 * runs, in the test of a single component, it is the Chinese one.
 */
export function kitText(key: KitTextKey): string {
  const translate = pageContext()?.config.globalProperties.$t as ((key: string) => string) | undefined
  if (translate) return translate(key)
  const [section, name] = key.split('.') as ['kit', keyof typeof kit.texts]
  return sections[section][name].zh
}
