/**
 * A tour through the whole client: `everyPath`, `everySheet` and `everyLink` stop at each of those, as somebody with two
 * years of memos, and look whether the page is sound there. To see it with your own eyes:
 *
 *     TOUR_PICTURES=/some/folder TOUR_LANGUAGE=en TOUR_WIDTH=400 npx vitest run tests/tour
 */
import { join } from 'node:path'
import type { BrowserContext, Locator, Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect } from 'vitest'
import { sections } from '@common/texts/catalogue'
import { fillText, languageOf, type Messages, messagesOf, type TextValues } from '@common/texts/define'
import { NOTEBOOK } from '../../service/welcome/notebook'
import { findFaults } from '../support/accessibility'
import { setUpAgent } from '../support/agent'
import { startTestPages, type TestPages } from '../support/pages'
import { startTestService, type TestService } from '../support/service'

const { TOUR_PICTURES, TOUR_LANGUAGE, TOUR_WIDTH } = process.env
const language = languageOf(TOUR_LANGUAGE) ?? 'zh'
const viewport = { width: Number(TOUR_WIDTH ?? 1280), height: 800 }
const messages = messagesOf(sections, language)

export function t(key: string, values?: TextValues): string {
  const text = key.split('.').reduce<Messages | string>((place, name) => (place as Messages)[name]!, messages)
  return fillText(text as string, values)
}

/** A key that stands where its text should, or a placeholder that nobody filled. */
const UNFINISHED_TEXT = new RegExp(
  `\\b(${Object.keys(messages).join('|')})(\\.[A-Za-z_]\\w*){2,}|\\{\\w+\\}|\\b(undefined|NaN)\\b|\\[object `,
)

/** The report's page has no title on purpose: the phone app would show it above the report. */
const MEANT = ['/2025-annual-report document-title: html']

export const topSheet = (page: Page): Locator => page.getByRole('dialog').last()

export function setUpTour() {
  const tour = {
    email: 'ana@example.org',
    service: undefined as unknown as TestService,
    account: 0,
    slugs: [] as string[],
    open,
    inspect,
    stopService,
  }
  let pages: TestPages
  let user: BrowserContext
  let visitor: BrowserContext
  let errors: string[] = []

  async function newProfile() {
    const profile = await pages.browser.newContext({ viewport, reducedMotion: 'reduce' })
    profile.on('weberror', (thrown) => errors.push(String(thrown.error().stack ?? thrown.error())))
    profile.on('console', (line) => {
      // The framework catches what a view throws, and logs it.
      if (line.type() === 'error' && /^\w*Error\b/.test(line.text())) errors.push(line.text())
    })
    profile.on('response', (response) => {
      if (response.status() === 404 || response.status() >= 500)
        errors.push(`${response.status()} ${response.url()}`)
    })
    return profile
  }

  beforeAll(async () => {
    const { email } = tour
    const service = (tour.service = await startTestService())
    pages = await startTestPages(service)
    const account = { email, name: 'Ana', language, created_at: '2020-01-01T00:00:00Z' }
    tour.account = (await service.addAccount(account)).id
    tour.slugs = await service.addMemos(email, notebook())
    await setUpAgent(service, email)

    ;[user, visitor] = [await newProfile(), await newProfile()]
    const page = await pages.openAs(email, await user.newPage())
    await page.locator('.memo-card').first().waitFor()
    await page.close()
  })
  afterEach(async () => {
    await Promise.all([...user.pages(), ...visitor.pages()].map((page) => page.close()))
    await Promise.all([user.unrouteAll(), visitor.unrouteAll()])
    errors = []
  })
  afterAll(async () => {
    await pages?.close()
    await tour.service?.close()
  })

  async function open(path: string, { isSignedIn = true } = {}): Promise<Page> {
    const page = await (isSignedIn ? user : visitor).newPage()
    await page.goto(`${pages.address}/#${path}`)
    return page
  }

  /** Until the end of the case, nothing reaches the service. */
  async function stopService() {
    for (const profile of [user, visitor])
      await profile.route(`${tour.service.address}/**`, (route) => route.abort('connectionrefused'))
  }

  /** Waits until the page is at rest. It must then be without a fault, in both themes. */
  async function inspect(page: Page, name: string, { isAudited = true } = {}) {
    await page.waitForFunction(() => document.body.innerText.trim() !== '')
    await atRest(page)
    expect(UNFINISHED_TEXT.exec(await page.locator('body').innerText())?.[0]).toBeUndefined()
    expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBeLessThanOrEqual(
      viewport.width,
    )

    for (const colorScheme of isAudited ? (['light', 'dark'] as const) : (['light'] as const)) {
      await page.emulateMedia({ colorScheme })
      await atRest(page)
      const picture = `${name.replace(/\W+/g, '-').replace(/^-/, '')}.${colorScheme}.png`
      if (TOUR_PICTURES) await page.screenshot({ path: join(TOUR_PICTURES, picture) })
      // What lies under a sheet is dimmed, and has a stop of its own.
      const place = (await topSheet(page).count()) ? '[data-kovra-layer-root]' : 'html'
      const faults = isAudited ? await findFaults(page, place) : []
      expect
        .soft(
          faults.filter((fault) => !MEANT.includes(`${name} ${fault}`)),
          colorScheme,
        )
        .toEqual([])
    }
    expect(errors).toEqual([])
  }

  return tour
}

/** Nothing has waited for anything over several looks. */
const atRest = (page: Page) =>
  page.waitForFunction(
    (seen) => {
      const waiting = [...document.querySelectorAll('.spinner, [aria-busy="true"]')].filter((element) => {
        const { top, height } = element.getBoundingClientRect()
        return height > 0 && top < innerHeight
      })
      seen.looks = waiting.length > 0 ? 0 : seen.looks + 1
      return seen.looks > 3
    },
    { looks: 0 },
    { polling: 60, timeout: 60_000 },
  )

function notebook() {
  return NOTEBOOK.map(([day, at, chinese, english], index) => ({
    content: (language === 'en' ? english : chinese).replace(/.+\n?/g, (line) => `<p>${line.trim()}</p>`),
    created_at: typeof day === 'string' ? `${day}T${at}:00Z` : Math.floor(Date.now() / 1000) - day * 86_400,
    pin: index < 3,
  }))
}
