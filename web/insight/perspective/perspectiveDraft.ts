import { isRecord, isText } from '@common/checks'
import type { InsightTemplate } from '@common/insight/records'
import { normalizeScope } from '@common/insight/scope'
import { asJson, storedValue } from '@web/store'
import { textsOf } from '../scope/templates'
import type { Perspective } from './usePerspectives'

const isPerspective = (value: unknown): value is Perspective =>
  isRecord(value) && [value.title, value.desc, value.prompt].every(isText) && isRecord(value.scope)

export function hasOtherTexts({ title, desc, prompt }: Perspective, template?: InsightTemplate): boolean {
  const before = textsOf(template)
  return title !== before.title || desc !== before.desc || prompt !== before.prompt
}

/** What the user has typed of a perspective outlasts closing the sheet, until the service has it. */
export function perspectiveDraft(template?: InsightTemplate) {
  const stored = storedValue(
    `draft:perspective:${template?.id ?? 'new'}`,
    asJson<Perspective | null>(isPerspective, () => null),
  )
  return {
    read(): Perspective | null {
      const draft = stored.read()
      return draft && { ...draft, scope: normalizeScope(draft.scope) }
    },
    keep: (typed: Perspective) => stored.write(hasOtherTexts(typed, template) ? typed : null),
    remove: stored.remove,
  }
}
