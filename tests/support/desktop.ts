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
import type { WindowRole } from '@common/host/windowRole'
import type { ShownWindow, TestMessages } from '../../host/platform/linux/testMessages'
import { build, projectFolder } from './build'
import { openTestChannel } from './testChannel'
import { startDisplay, type TestDisplay } from './display'
import { freePort, run, type Running, until } from './processes'
import { openSession, Page, type WebDriver } from './webDriver'

export interface TestDesktop {
  display: TestDisplay
  client: Running
  /** The page whose address matches, the main one by default. Waits until there is one. */
  page(address?: RegExp): Promise<Page>
  /** Asks the desktop program: for its windows, menus and message boxes, or to use them. */
  ask<Name extends keyof TestMessages>(
    name: Name,
    payload: TestMessages[Name]['payload'],
  ): Promise<TestMessages[Name]['answer']>
  /** The window of that role, once it is there. */
  window(role: WindowRole): Promise<ShownWindow>
  screenshot(file: string): Promise<void>
  stop(): Promise<void>
}

export interface DesktopTestOptions {
  /** Further variables for the client. */
  environment?: NodeJS.ProcessEnv
}

const MAIN_PAGE = /index\.html(?!.*#\/(tray|pin_window|agent_window))/

export async function startDesktop({ environment = {} }: DesktopTestOptions = {}): Promise<TestDesktop> {
  await build('web', 'host', 'shell', 'bridge')
  const display = await startDisplay()
  const inspector = `127.0.0.1:${await freePort()}`
  const channel = join(display.home, '.run', 'test-channel')
  const client = run(process.execPath, [join(projectFolder, 'dist/host/main.mjs')], {
    env: {
      ...display.environment,
      WEBKIT_INSPECTOR_SERVER: inspector,
      KOVRA_TEST_CHANNEL: channel,
      ...environment,
    },
  })
  const ask = await openTestChannel(channel)
  const window = (role: WindowRole) =>
    until(`the ${role} window`, async () =>
      (await ask('windows', null)).find((candidate) => candidate.role === role),
    )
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
    display,
    client,
    ask,
    window,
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
