// The client's real pages before a service of the bench's own. `startTestService` and the like tell what can be done with both.
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { build } from '../scripts/build.mjs'
import { load } from './modules.mjs'

export const EMAIL = 'ana@example.org'

/**
 * Calls `measure` with both, and ends them afterwards. `EMAIL` has an account. Most pages keep their data in memory; those
 * of the third argument, a browser profile, have it on the disk as people do.
 */
export async function withOwnService(measure) {
  await build(['web', 'pageServer', 'service'])
  const [{ startTestService }, { startTestPages }, { setUpAgent }, { markAsSeen, SEEN_NOTICES }] =
    await Promise.all(
      ['service', 'pages', 'agent', 'notices'].map((name) => load(`tests/support/${name}.ts`)),
    )
  const service = await startTestService()
  const pages = await startTestPages(service)
  const folder = await mkdtemp(join(tmpdir(), 'kovra-bench-'))
  const profile = await chromium.launchPersistentContext(folder, {
    executablePath: '/usr/bin/chromium',
    args: ['--no-sandbox'],
  })
  try {
    await service.addAccount({ email: EMAIL, name: 'Ana' })
    // Else each visit of the agent waits for the user to agree to AI.
    await setUpAgent(service, EMAIL)
    await profile.addInitScript(markAsSeen, SEEN_NOTICES)
    await measure(service, pages, profile)
  } finally {
    await profile.close()
    await pages.close()
    await service.close()
    await rm(folder, { recursive: true, force: true, maxRetries: 5 })
  }
}
