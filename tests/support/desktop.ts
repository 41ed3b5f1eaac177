/**
 * Starts the real client, with native windows, on a screen of its own and in an empty home folder.
 *
 *     const desktop = await startDesktop()
 *     const page = await desktop.page()
 *     await page.click('button')
 *     await desktop.screenshot('/tmp/look.png')
 *     await desktop.stop()
 */
import { join } from 'node:path'
import { startDisplay, type TestDisplay } from './display'
import { freePort, run, type Running, until } from './processes'
import { openSession, Page, type WebDriver } from './webDriver'

const projectFolder = join(import.meta.dirname, '..', '..')

export interface TestDesktop {
  display: TestDisplay
  client: Running
  /** The page whose address matches, the main one by default. Waits until there is one. */
  page(address?: RegExp): Promise<Page>
  screenshot(file: string): Promise<void>
  stop(): Promise<void>
}

export interface DesktopTestOptions {
  /** Further variables for the client. */
  environment?: NodeJS.ProcessEnv
}

const MAIN_PAGE = /index\.html(?!.*#\/(tray|pin_window|agent_window))/

export async function startDesktop({ environment = {} }: DesktopTestOptions = {}): Promise<TestDesktop> {
  const display = await startDisplay()
  const inspector = `127.0.0.1:${await freePort()}`
  const client = run(process.execPath, [join(projectFolder, 'dist/host/main.mjs')], {
    env: {
      ...display.environment,
      WEBKIT_INSPECTOR_SERVER: inspector,
      KOVRA_TEST_CHANNEL: join(display.home, '.run', 'test-channel'),
      ...environment,
    },
  })
  const driverPort = await freePort()
  const driver = run('WebKitWebDriver', [`--port=${driverPort}`, `--target=${inspector}`])
  let session: Promise<WebDriver> | undefined

  const pages = async (): Promise<{ page: Page; address: string }[]> => {
    const { call } = await (session ??= connect(driverPort))
    const handles = await call<string[]>('GET', '/window/handles')
    const found = []
    for (const handle of handles) {
      const page = new Page({ call }, handle)
      found.push({ page, address: await page.address() })
    }
    return found
  }

  return {
    display,
    client,
    async page(address = MAIN_PAGE) {
      const found = await until(`a page at ${address}`, async () =>
        (await pages()).find((candidate) => address.test(candidate.address)),
      )
      return found.page
    },
    screenshot: (file) => display.screenshot(file),
    async stop() {
      // Not through the driver: ending its session takes ten seconds.
      await driver.stop()
      await client.stop()
      await display.stop()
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
