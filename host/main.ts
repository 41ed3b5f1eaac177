/** The process that opens the client: once for each user, and into the recovery after failed starts. */
import { once } from 'node:events'
import { join } from 'node:path'
import { isText } from '@common/checks'
import { leaveForeignFolders } from '@common/foreignFolders.mjs'
import { nameMachine, openElsewhere } from '@common/machineInUse'
import { releaseSpace, reserveSpace } from '@common/reservedSpace'
import type { TextValues } from '@common/texts/define'
import { nameTimeZone } from '@common/timeZone'
import { AppManager } from './app/appManager'
import { NO_WINDOWS_EXIT_CODE, nodeProgram } from './app/program'
import { takeInstance, type Instance } from './app/singleInstance'
import { readConfiguration, type HostConfiguration } from './configuration'
import { folderNames } from './folders'
import { getLogPath, startLogging } from './log/logging'
import { NoWindows, openLinuxDesktop } from './platform/linux'
import { BootRecovery } from './recovery/bootState'
import { bootErrorLog } from './recovery/errorLog'
import { offerNormalStart, startRecovery } from './recovery/recoveryMode'
import { StoreManager } from './settings'
import { textIn } from './translator'

leaveForeignFolders()
nameTimeZone()

/** Better two clients than none. */
const UNGUARDED: Instance = { onSecondStart: () => undefined, release: () => undefined }

// Whoever started the client may be gone. The log file has all that would be printed.
for (const stream of [process.stdout, process.stderr]) stream.on('error', () => undefined)

/**
 * The launcher starts the local service beside the client, and says where that listens as soon as it does, and again
 * when it has moved. Null when it ends before, undefined without a launcher.
 */
const launcherSays = process.connected ? hearLauncher() : undefined

async function hearLauncher(): Promise<string | null> {
  const address = once(process, 'message').then(([text]) => String(text))
  const end = once(process, 'disconnect').then(() => null)
  const heard = await Promise.race([address, end])
  // It may have more to say, and nobody waits for it.
  process.channel?.unref()
  return heard
}

const { userDataFolder } = readConfiguration(process.env)
const logBootError = bootErrorLog(userDataFolder)
const links = process.argv.slice(2)
const isLoginStart = links.includes('--open-at-login')

const elsewhere = openElsewhere(userDataFolder)
const guard = () =>
  takeInstance(userDataFolder, links).catch((error: unknown) => {
    logBootError(error)
    return UNGUARDED
  })
// The client on the other machine keeps its place.
const instance = elsewhere ? UNGUARDED : await guard()
// The other start has come forward with our links.
if (!instance) process.exit(0)

const boot = new BootRecovery(userDataFolder, logBootError)
const program = nodeProgram(instance.release)

async function completeConfiguration(): Promise<HostConfiguration> {
  const serviceAddress = await launcherSays
  if (serviceAddress === null) {
    // It has told the user why there is no service, and ended.
    boot.forgetStart()
    process.exit(1)
  }
  // A restart without the launcher finds it there.
  if (serviceAddress) process.env.KOVRA_SERVICE = serviceAddress
  return readConfiguration(process.env)
}

async function startClient(): Promise<void> {
  const opening = openLinuxDesktop({
    folders: {
      storage: join(userDataFolder, folderNames.pageStorage),
      cache: join(userDataFolder, folderNames.pageCache),
    },
  })
  // Loaded while the desktop program starts, which takes longer.
  const [desktop] = await Promise.all([opening, startLogging(getLogPath(userDataFolder))])
  const configuration = await completeConfiguration()
  const app = new AppManager({ desktop, configuration, boot, program, isLoginStart })
  const { events } = app
  process.on('uncaughtException', (error, origin) => void events.onUncaughtException(error, origin))
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const)
    process.on(signal, () => void events.quitInOrder())
  events.takeLinks(links)
  instance!.onSecondStart((later) => events.openLinks(later))
  process.on('message', (address) => {
    process.env.KOVRA_SERVICE = String(address)
    app.followService(String(address))
  })
  await app.initApp()
  await reserveSpace(userDataFolder)
}

/** Tells why the data can't be opened now, and ends. */
async function refuse(reason: string, values?: TextValues): Promise<void> {
  const language = new StoreManager(join(userDataFolder, 'config.json')).get('lang', 'zh', isText)
  const message = textIn(language, reason, values)
  console.error(message)
  const desktop = await openLinuxDesktop({ folders: null })
  const buttons = [textIn(language, 'common.confirm')]
  await desktop.dialogs.showMessage({ kind: 'error', message, buttons })
  await desktop.quit()
  program.exit(1)
}

async function openRecovery(): Promise<void> {
  process.on('uncaughtException', logBootError)
  const desktop = await openLinuxDesktop({ folders: null })
  desktop.onLost((reason) => {
    logBootError(new Error(`The desktop program ended: ${reason}`))
    program.exit(1)
  })
  const configuration = await completeConfiguration()
  const options = { desktop, configuration, boot, program, logBootError }
  try {
    const window = startRecovery(options)
    instance!.onSecondStart(() => window.focus())
  } catch (error) {
    logBootError(error)
    await offerNormalStart(options)
  }
}

try {
  if (elsewhere) await refuse('hostBoxes.openElsewhere', elsewhere)
  // With no room at all the web view would lose what pages have stored, the session for instance.
  if (!releaseSpace(userDataFolder)) await refuse('hostBoxes.diskFull')
  // Else the local service does it.
  if (!launcherSays) program.onExit(nameMachine(userDataFolder))
  await (boot.beginStart() === 'recovery' ? openRecovery() : startClient())
} catch (error) {
  if (error instanceof NoWindows) {
    boot.forgetStart()
    console.error(error.message)
    process.exit(NO_WINDOWS_EXIT_CODE)
  }
  logBootError(error)
  console.error(error)
  process.exit(1)
}
