import { join } from 'node:path'
import { onTestFinished, vi } from 'vitest'
import { LOCAL_SIGNING_SECRET } from '@common/pages/configuration'
import { AppManager } from '../app/appManager'
import type { Program } from '../app/program'
import type { HostConfiguration } from '../configuration'
import { openMemoryDesktop, type MemoryDesktop, type MemoryDesktopOptions } from '../platform/memory'
import { BootRecovery } from '../recovery/bootState'
import { temporaryFolder } from './temporaryFolder'

export interface TestClient {
  app: AppManager
  desktop: MemoryDesktop
  program: Record<keyof Program, ReturnType<typeof vi.fn>>
  folder: string
  /** What the host told the main page, without the messages of the start. */
  told: () => unknown[]
}

export const testConfiguration = (userDataFolder: string): HostConfiguration => ({
  version: '1.2.3',
  userDataFolder,
  pagesFolder: join(userDataFolder, 'web'),
  page: {
    serviceAddress: 'https://service.example',
    signingSecret: LOCAL_SIGNING_SECRET,
    syncSpacing: { v1: 0, v2: 0 },
  },
  helpSite: null,
  storeAddress: null,
})

export interface TestClientOptions extends MemoryDesktopOptions {
  /** The data of an earlier client: this one starts where that ended. */
  folder?: string
  isShown?: boolean
  isLoginStart?: boolean
  configuration?: Partial<HostConfiguration>
}

/** A whole host on a desktop without a screen, with its main window shown. */
export async function openClient(options: TestClientOptions = {}): Promise<TestClient> {
  const { folder = temporaryFolder(), isShown = true, isLoginStart } = options
  const desktop = openMemoryDesktop(options)
  // An open window saves its place a little later, into a folder that is gone by then.
  onTestFinished(async () => {
    for (const window of desktop.windows) window.destroy()
    await Promise.resolve()
  })
  const boot = new BootRecovery(folder, console.error)
  const program = { exit: vi.fn(), relaunch: vi.fn(), onExit: vi.fn() }
  const configuration = { ...testConfiguration(folder), ...options.configuration }
  const app = new AppManager({ desktop, configuration, boot, program, isLoginStart })
  await app.initApp()
  if (isShown) {
    const main = desktop.window('main')
    main.command('page-view', 'rendered')
    main.command('page-view', 'painted')
    await settle()
    main.sent.length = 0
  }
  const main = desktop.window('main')
  return { app, desktop, program, folder, told: () => main.sent.splice(0).map(({ message }) => message) }
}

/** Lets events and short promises come through. */
export const settle = (): Promise<void> => new Promise((resolve) => setImmediate(resolve))
