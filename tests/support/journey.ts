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

/** Of the running file, once its cases have begun. */
export let service: TestService
export let pages: TestPages

/** For files whose cases make their own accounts. After each case its pages are closed and its faults healed. */
export function setUpServiceAndPages(settings?: NodeJS.ProcessEnv): void {
  beforeAll(async () => {
    service = await startTestService()
    pages = await startTestPages(service, settings)
  })
  afterEach(async () => {
    await Promise.all(pages.browser.contexts().map((context) => context.close()))
    await service.heal()
  })
  afterAll(async () => {
    await pages?.close()
    await service?.close()
  })
}

export function setUpJourneys() {
  setUpServiceAndPages()
  let cases = 0
  const journey = {
    get service() {
      return service
    },
    get pages() {
      return pages
    },
    /** The account of the running case. */
    email: '',
    /** Its home page, once it has these memos. */
    async open(memos: readonly (string | ControlMemo)[] = []): Promise<Page> {
      const records = memos.map((memo) => (typeof memo === 'string' ? { content: memo } : memo))
      if (records.length) await service.addMemos(journey.email, records)
      return pages.openAs(journey.email)
    },
    /** The texts of its live memos, as the service has them. */
    stored: async () =>
      (await service.memos(journey.email)).filter((memo) => !memo.deleted_at).map(({ content }) => content),
  }

  beforeEach(async () => {
    journey.email = `ana${++cases}@example.org`
    await service.addAccount({ email: journey.email, name: 'Ana' })
  })
  return journey
}
