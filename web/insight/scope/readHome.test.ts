/*
 * Checks how reading the home gets along with changes to a scope: a renamed tag shows before the
 * service has been told, and a scope saved meanwhile isn't overwritten. `kept` plays the service's
 * copy, and the mocked update replaces it only after `release` is called, so a test can look at
 * the state in between.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { InsightScope } from '@common/insight/scope'
import { changeInTurn, whenChangesEnded } from '../api/changesInTurn'
import { getInsightHome, updateTemplateScope } from '../api/insightTemplates'
import { readHome } from './readHome'

vi.mock('@web/tags', () => ({
  // Only `garden` has a new name. Null means that nothing was renamed, so a scope with `books` is
  // left alone.
  renamedPaths: async (tags: string[]) => (tags.includes('garden') ? ['orchard'] : null),
}))
vi.mock('../api/insightTemplates')

const scopeOf = (...tags: string[]): InsightScope => ({ date_range: 'all', tag_range: 'include', tags })
const done = <Data>(data: Data) => ({ kind: 'done', message: '', data }) as const

/** What the service keeps of the one perspective. */
let kept: InsightScope
let release: () => void
beforeEach(() => {
  kept = scopeOf('garden')
  vi.mocked(updateTemplateScope).mockImplementation(async (_, scope) => {
    await new Promise<void>((resolve) => (release = resolve))
    kept = scope
    return done(null)
  })
})

const shownTags = async () => {
  const outcome = await readHome({ silent: false })
  return outcome.kind === 'done' && outcome.data[0]!.templates[0]!.scope!.tags
}

test('the home shows the new name of a tag at once, and the service gets it afterwards', async () => {
  vi.mocked(getInsightHome).mockImplementation(async () =>
    done([{ category_id: 1, category: '', category_name: '', templates: [{ id: 7, scope: kept }] }]),
  )
  expect(await shownTags()).toEqual(['orchard'])
  expect(kept.tags).toEqual(['garden'])
  release()
  await whenChangesEnded()
  expect(kept.tags).toEqual(['orchard'])
})

test('a scope that the user saves while the home is read stays', async () => {
  const saved = scopeOf('books')
  vi.mocked(getInsightHome).mockImplementation(async () => {
    // Taken before the change is queued, so this reading still answers with `garden`. The expected
    // `books` can come only from a further reading, which finds `saved` and queues nothing more.
    const scope = kept
    if (scope !== saved) void changeInTurn(async () => void (kept = saved))
    return done([{ category_id: 1, category: '', category_name: '', templates: [{ id: 7, scope }] }])
  })
  expect(await shownTags()).toEqual(['books'])
  await whenChangesEnded()
  // Compares identity: an update with renamed tags would have put another object here.
  expect(kept).toBe(saved)
})
