/**
 * What a file of journeys in Chromium begins with. Each case gets an account of its own, and its pages are closed
 * after it, so that no case depends on another.
 *
 *     const journey = setUpJourneys()
 *     test('…', async () => {
 *       const page = await journey.open(['<p>#garden roses</p>'])
 */
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach } from 'vitest'
import type { ControlMemo } from '../../service/control/memos'
import { startTestPages, type TestPages } from './pages'
import { startTestService, type TestService } from './service'

export function setUpJourneys() {
  let cases = 0
  const journey = {
    service: undefined as unknown as TestService,
    pages: undefined as unknown as TestPages,
    /** The account of the running case. */
    email: '',
    /** Its home page, once it has these memos. */
    async open(memos: readonly (string | ControlMemo)[] = []): Promise<Page> {
      const records = memos.map((memo) => (typeof memo === 'string' ? { content: memo } : memo))
      if (records.length) await journey.service.addMemos(journey.email, records)
      return journey.pages.openAs(journey.email)
    },
    /** The texts of its live memos, as the service has them. */
    stored: async () =>
      (await journey.service.memos(journey.email))
        .filter((memo) => !memo.deleted_at)
        .map(({ content }) => content),
  }

  beforeAll(async () => {
    journey.service = await startTestService()
    journey.pages = await startTestPages(journey.service)
  })
  beforeEach(async () => {
    journey.email = `ana${++cases}@example.org`
    await journey.service.addAccount({ email: journey.email, name: 'Ana' })
  })
  afterEach(async () => {
    await Promise.all(journey.pages.browser.contexts().map((context) => context.close()))
    await journey.service.control('DELETE', 'faults')
  })
  afterAll(async () => {
    await journey.pages?.close()
    await journey.service?.close()
  })
  return journey
}
