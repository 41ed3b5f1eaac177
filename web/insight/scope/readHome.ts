import type { InsightHomeGroup, InsightTemplate } from '@common/insight/records'
import { normalizeScope } from '@common/insight/scope'
import type { Outcome } from '@web/services'
import { renamedPaths } from '@web/tags'
import { changeInTurn, readBetweenChanges } from '../api/changesInTurn'
import { getInsightHome, updateTemplateScope } from '../api/insightTemplates'

/** A scope keeps the names that tags had when it was saved. This puts in today's, and answers where it did. */
async function renameTags(groups: readonly InsightHomeGroup[]): Promise<InsightTemplate[]> {
  const renamed = new Map<number, InsightTemplate>()
  for (const template of groups.flatMap(({ templates }) => templates)) {
    const scope = normalizeScope(template.scope)
    const tags = scope.tags.length ? await renamedPaths(scope.tags) : null
    if (!tags) continue
    template.scope = { ...scope, tags }
    renamed.set(template.id, template)
  }
  return [...renamed.values()]
}

/** A perspective as the service has it now: null when it is gone, undefined when nobody knows. */
export async function readTemplate(id: number): Promise<InsightTemplate | null | undefined> {
  const outcome = await getInsightHome({ silent: true })
  if (outcome.kind !== 'done') return undefined
  await renameTags(outcome.data)
  return outcome.data.flatMap(({ templates }) => templates).find((template) => template.id === id) ?? null
}

/** The service reads by the scope that it keeps, so it is told of new names. Only a run waits for that. */
export async function readHome(options: { silent: boolean }): Promise<Outcome<InsightHomeGroup[]>> {
  const { outcome, renamed } = await readBetweenChanges(async () => {
    const outcome = await getInsightHome(options)
    return { outcome, renamed: outcome.kind === 'done' ? await renameTags(outcome.data) : [] }
  })
  const tell = ({ id, scope }: InsightTemplate) => updateTemplateScope(id, scope!, { silent: true })
  if (renamed.length) void changeInTurn(() => Promise.all(renamed.map(tell)))
  return outcome
}
