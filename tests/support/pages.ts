/** The client's pages in a real browser, in front of a service of the test's own. */
import type { Browser, Page } from 'playwright-core'
import { launchChromium } from './chromium'
import { projectFolder } from './build'
import { markAsSeen, SEEN_NOTICES } from './notices'
import { run, until } from './processes'
import type { TestService } from './service'

export interface TestPages {
  /** "http://127.0.0.1:4611" */
  address: string
  browser: Browser
  /** A page of a browser profile of its own, as another machine has it: `open('/#/mine')`. */
  open(path?: string): Promise<Page>
  /** The home page of a signed-in account, in a profile of its own or in the page of another one. */
  openAs(email: string, former?: Page): Promise<Page>
  close(): Promise<void>
}

/** Serves the pages. */
export async function startTestPages(
  service: Pick<TestService, 'address' | 'signIn'>,
  settings: NodeJS.ProcessEnv = {},
): Promise<TestPages> {
  const server = run('node', ['dist/pageServer/main.mjs', '--port', '0', '--service', service.address], {
    cwd: projectFolder,
    env: { ...process.env, ...settings },
  })
  const [, address = ''] = await server.waitFor(/listening on (\S+)/)
  const browser = await launchChromium()

  // Also in the profiles that a test makes by itself.
  const newProfile = browser.newContext.bind(browser)
  browser.newContext = async (options) => {
    const profile = await newProfile(options)
    await profile.addInitScript(markAsSeen, SEEN_NOTICES)
    return profile
  }
  const newPage = async () => (await browser.newContext()).newPage()

  return {
    address,
    browser,
    async open(path = '/') {
      const page = await newPage()
      await page.goto(address + path)
      return page
    },
    async openAs(email, former) {
      const page = former ?? (await newPage())
      const { access_token } = await service.signIn(email)
      // As a link of the service does it.
      await page.goto(`${address}/?token=${encodeURIComponent(access_token)}`)
      return page
    },
    async close() {
      await browser.close()
      await server.stop()
    },
  }
}

/** Chooses to sign out, in the menu below the user's name. A question may follow. */
export async function signOut(page: Page): Promise<void> {
  await page.locator('.user-menu-trigger').click()
  await page.getByRole('menuitem', { name: '退出' }).click()
}

/**
 * Has the page ask the service for news. Its button takes no press while a sync runs, which may have asked already. The
 * press reaches it below a question too, and takes the focus from nobody.
 */
export async function syncNow(page: Page): Promise<void> {
  const press = () => {
    const idle = document.querySelector<HTMLElement>('.sync-button[aria-busy=false]')
    idle?.click()
    return idle !== null
  }
  await until('the end of the running sync', () => page.evaluate(press))
}

export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })

/** Changes the route of the running page. */
export const goTo = (page: Page, route: string) => page.evaluate((hash) => void (location.hash = hash), route)
