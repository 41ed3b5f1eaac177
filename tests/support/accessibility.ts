import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { Page } from 'playwright-core'

const axeSource = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

/**
 * What a screen reader, or an eye that needs contrast, would stumble over inside `place`, as axe-core sees it. Colours
 * that still fade in are measured wrongly, so open the page with `reducedMotion: 'reduce'`.
 */
export async function findFaults(page: Page, place = 'html'): Promise<string[]> {
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axeSource)
  return page.evaluate(async (looked) => {
    const { axe } = window as unknown as { axe: typeof import('axe-core') }
    // What opens over the page stands outside its landmarks.
    const rules = { region: { enabled: false } }
    const { violations } = await axe.run(looked, { resultTypes: ['violations'], rules })
    return violations.flatMap(({ id, nodes }) => nodes.map(({ target }) => `${id}: ${target.join(' ')}`))
  }, place)
}
