import { isRecord, isText } from '@common/checks'
import type { InsightTemplate, PerspectiveTexts } from '@common/insight/records'
import { normalizeScope, type InsightScope } from '@common/insight/scope'
import { textsOf } from '../scope/templates'

/** What the user sets of a perspective. */
export type Perspective = PerspectiveTexts & { scope: InsightScope }

export const perspectiveOf = (template?: Partial<InsightTemplate> | null): Perspective => ({
  ...textsOf(template),
  scope: normalizeScope(template?.scope),
})

export const isPerspective = (value: unknown): value is Perspective =>
  isRecord(value) && [value.title, value.desc, value.prompt].every(isText) && isRecord(value.scope)

export const hasOtherTexts = (a: PerspectiveTexts, b: PerspectiveTexts): boolean =>
  a.title !== b.title || a.desc !== b.desc || a.prompt !== b.prompt

const DRAFT = 'draft:perspective:'

/** Where an edit is kept that is not saved yet; without an id, that of a new perspective. */
export const draftKeyOf = (id?: number): string => `${DRAFT}${id ?? 'new'}`

/** The id of the perspective to which a draft belongs; null for a new one. */
export const idOfDraft = (key: string): number | null => Number(key.slice(DRAFT.length)) || null
