/**
 * Starts the real client, with native windows, on a screen of its own and in an empty home folder.
 *
 *     const service = await startTestService()
 *     const desktop = await startDesktop({ service })
 *     const page = await desktop.page()
 *     await page.click('button')
 *     await desktop.ask('menu.choose', { menu: 'popup', label: '复制' })
 *     await desktop.screenshot('/tmp/look.png')
 *     await desktop.stop()
 */
import { join } from 'node:path'
import type { WindowRole } from '@common/host/windowRole'
import type { ShownWindow } from '../../host/platform/linux/testMessages'
import { projectFolder } from './build'
import { startDisplay, type TestDisplay } from './display'
import { markAsSeen, SEEN_NOTICES } from './notices'
import { freePort, run, type Running, until } from './processes'
import type { TestService } from './service'
import { type AskDesktop, openTestChannel } from './testChannel'
import { openSession, Page, type WebDriver } from './webDriver'

export interface TestDesktop extends TestClient {
  display: TestDisplay
  screenshot(file: string): Promise<void>
  /** Ends the client as the system does, and starts it again with the same home folder. */
  restart(): Promise<void>
  /** Starts the client a second time beside the first, with a link for instance, and waits for its end. */
  startAgain(...args: string[]): Promise<void>
  stop(): Promise<void>
}

/** The running client. A restart brings a new one. */
interface TestClient {
  client: Running
  /** Asks the desktop program: for its windows, menus and message boxes, or to use them. */
  ask: AskDesktop
  /** The window of that role, once it is there and as the test wants it. */
  window(role: WindowRole, isAsWanted?: (window: ShownWindow) => boolean): Promise<ShownWindow>
  /** The page whose address matches, the main one by default. Waits until there is one. */
  page(address?: RegExp): Promise<Page>
}

export interface DesktopTestOptions {
  /** What the client signs in to. Without one it finds no service. */
  service?: Pick<TestService, 'address'>
  /** Further variables for the client. */
  environment?: NodeJS.ProcessEnv
  /** Another desktop than the usual one, to try the client there. */
  display?: TestDisplay
}

const CLIENT = join(projectFolder, 'dist/host/main.mjs')
const MAIN_PAGE = /index\.html(?!.*#\/(tray|pin_window|agent_window))/

export async function startDesktop(options: DesktopTestOptions = {}): Promise<TestDesktop> {
  const display = options.display ?? (await startDisplay())
  const environment = {
    ...display.environment,
    // A port that nobody listens on.
    KOVRA_SERVICE: options.service?.address ?? 'http://127.0.0.1:1',
    ...options.environment,
  }
  let running = await startClient(display, environment)
  return {
    display,
    get client() {
      return running.client
    },
    ask: (name, payload) => running.ask(name, payload),
    window: (...wanted) => running.window(...wanted),
    page: (address) => running.page(address),
    screenshot: (file) => display.screenshot(file),
    async restart() {
      await running.stop()
      running = await startClient(display, environment)
    },
    async startAgain(...args) {
      await run(process.execPath, [CLIENT, ...args], { env: environment }).ended
    },
    async stop() {
      await running.stop()
      await display.stop()
    },
  }
}

async function startClient(
  display: TestDisplay,
  environment: NodeJS.ProcessEnv,
): Promise<TestClient & { stop(): Promise<void> }> {
  const inspector = `127.0.0.1:${await freePort()}`
  const channel = join(display.home, '.run', `test-channel-${inspector}`)
  const client = run(process.execPath, [CLIENT], {
    env: { ...environment, WEBKIT_INSPECTOR_SERVER: inspector, KOVRA_TEST_CHANNEL: channel },
  })
  const ask = await Promise.race([
    openTestChannel(channel),
    client.ended.then((end) => Promise.reject(new Error(`The client ended (${end}):\n${client.output()}`))),
  ])
  const driverPort = await freePort()
  const driver = run('WebKitWebDriver', [`--port=${driverPort}`, `--target=${inspector}`])
  let session: Promise<WebDriver> | undefined

  const pages = async (): Promise<{ page: Page; address: string }[]> => {
    // The driver fails where there is no page yet.
    await until('a page that stays', async () =>
      (await ask('windows', null)).some(({ role }) => role === 'main' || role === 'recovery'),
    )
    const { call } = await (session ??= connect(driverPort))
    const handles = await call<string[]>('GET', '/window/handles')
    const found = []
    for (const handle of handles) {
      const page = new Page({ call }, handle)
      // A window may close while we look at it, the one that covers the start for instance.
      const address = await page.address().catch(() => null)
      if (address) found.push({ page, address })
    }
    return found
  }

  return {
    client,
    ask,
    window: (role, isAsWanted = () => true) =>
      until(`the ${role} window`, async () =>
        (await ask('windows', null)).find((window) => window.role === role && isAsWanted(window)),
      ),
    async page(address = MAIN_PAGE) {
      const found = await until(`a page at ${address}`, async () =>
        (await pages()).find((candidate) => address.test(candidate.address)),
      )
      // The page may be leaving for another just now.
      if (address === MAIN_PAGE) await found.page.run(markAsSeen, SEEN_NOTICES).catch(() => {})
      return found.page
    },
    async stop() {
      // Not through the driver: ending its session takes ten seconds.
      await driver.stop()
      await client.stop()
    },
  }
}

/** One session a program: a second one hangs. The driver answers only once the client has a window. */
async function connect(port: number): Promise<WebDriver> {
  const address = `http://127.0.0.1:${port}`
  await until('the driver', () =>
    fetch(`${address}/status`).then(
      ({ ok }) => ok,
      () => false,
    ),
  )
  return openSession(address)
}

/** Leads the client's main page to the home of a signed-in account, as a link of the service does it. */
export async function signInDesktop(
  desktop: TestDesktop,
  service: Pick<TestService, 'signIn'>,
  email: string,
): Promise<Page> {
  const { access_token } = await service.signIn(email)
  const page = await desktop.page()
  await page.run(
    (token) => window.location.replace(`/index.html?token=${encodeURIComponent(token)}`),
    access_token,
  )
  return page
}
