/** Texts that the user has begun and not sent. Whatever shows that there is one leads back to it from here. */
import { draftKindOf } from './features'

/** Opens the text that is kept under the key in its editor, with the caret in it. */
export const resumeDraft = (key: string): void => void draftKindOf(key)?.resume(key)

export interface UnfinishedWork {
  /** Key of the text that says so. */
  warning: string
  /** The one to go on with. */
  key: string
}

const OF_MEMO = 'components.logout.tips.draft'
const OF_SEVERAL_KINDS = 'components.logout.tips.unsaved'

/** What to say of these drafts, and which of them to lead to: a memo before all else. */
export function describeDrafts(keys: readonly string[]): UnfinishedWork | null {
  const drafts = keys.map((key) => ({ key, warning: draftKindOf(key)?.warning ?? OF_SEVERAL_KINDS }))
  const first = drafts.find(({ warning }) => warning === OF_MEMO) ?? drafts[0]
  if (!first) return null
  const isOneKind = first.warning === OF_MEMO || drafts.every(({ warning }) => warning === first.warning)
  return isOneKind ? first : { ...first, warning: OF_SEVERAL_KINDS }
}
