import type { InsightHomeGroup } from '@common/insight/records'
import { normalizeScope } from '@common/insight/scope'
import { renamedPaths } from '@web/tags'
import { updateTemplateScope } from '../api/insightTemplates'

/** A scope keeps the names that tags had when it was saved. The service reads by it, so it gets today's ones. */
export async function followRenamedTags(groups: readonly InsightHomeGroup[]): Promise<void> {
  const templates = groups.flatMap((group) => group.templates)
  await Promise.all(
    Array.from(
      new Map(templates.map(({ id, scope }) => [id, normalizeScope(scope)])),
      async ([id, scope]) => {
        const tags = scope.tags.length ? await renamedPaths(scope.tags) : null
        if (!tags) return
        for (const template of templates) if (template.id === id) template.scope = { ...scope, tags }
        await updateTemplateScope(id, { ...scope, tags })
      },
    ),
  )
}
