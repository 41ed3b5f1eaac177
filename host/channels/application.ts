/** What pages ask of the application as a whole. */
import { release } from 'node:os'
import { isFlag, isRecord, isText, listOf, oneOf } from '@common/checks'
import type { ConsoleMethod, HostCommands } from '@common/host/messages'
import type { AppManager } from '../app/appManager'
import { readMachineId } from '../app/machineId'
import { rendererLogger } from '../log/logging'
import { command, nothing, request, type Channel } from './ipcHub'

const anything = <Value>(_value: unknown): _value is Value => true

const CONSOLE_METHODS = [
  'log',
  'info',
  'warn',
  'error',
  'time',
  'timeEnd',
  'timeLog',
] as const satisfies readonly ConsoleMethod[]
const isConsoleMethod = oneOf(...CONSOLE_METHODS)
const isConsoleLine = (value: unknown): value is HostCommands['page-console'] =>
  isRecord(value) && isConsoleMethod(value.method) && listOf(isText)(value.values)

const isNotice = (value: unknown): value is HostCommands['send-notification'] =>
  isRecord(value) &&
  isText(value.title) &&
  isText(value.body) &&
  (value.icon === undefined || isText(value.icon))

export function applicationChannels(app: AppManager): readonly Channel[] {
  const { configuration, deepLinks, desktop, events, links, store, windowManager } = app
  const { mainWindow } = windowManager
  /** The window whose page takes the links that the user follows. */
  let linkReceiver: number | null = null

  return [
    command('page-console', isConsoleLine, ({ method, values }) => void rendererLogger[method](...values), {
      isLogged: false,
    }),

    command('page-view', oneOf('rendered', 'painted'), (stage, from) => {
      if (from.role === 'quick-note') windowManager.trayWindow.onPageReady()
      else mainWindow.firstShow.onPageView(from, stage)
    }),

    command('handled-messages', listOf(isText), (types) => {
      mainWindow.takeHandledMessages(types)
      app.setAppMenu()
    }),

    command('deep-link:ready', nothing, (_, from) => {
      linkReceiver = from.id
      deepLinks.setConsumer((link) => mainWindow.openDeepLink(link))
    }),
    command('deep-link:detach', nothing, (_, from) => {
      if (linkReceiver !== from.id) return
      linkReceiver = null
      deepLinks.clearConsumer()
    }),

    command('boot-recovery:ack', nothing, () => void app.boot.acknowledgeBoot()),
    request('boot-recovery:plant-test-crash', nothing, { ok: false }, () => {
      store.set('allWindows', { bootRecoveryTest: true })
      void events.endAtOnce()
      return { ok: true }
    }),

    command('appEnvConfig', isRecord, (constants) => void store.set('appConfig', constants)),
    command('restartApp', nothing, () => events.restart()),
    command('reload', nothing, () => mainWindow.reload()),
    command('goBack', nothing, () => mainWindow.win?.goBack()),
    command('goForward', nothing, () => mainWindow.win?.goForward()),
    command('pinMain', anything, () => mainWindow.pinWindow()),
    command('openNewWindow', isText, (address) => mainWindow.openNewWindow(address)),
    command('openUrl', isText, (address, from) => links.open(address, from)),
    command('appRate', nothing, async () => {
      if (configuration.storeAddress) await desktop.shell.openAddress(configuration.storeAddress)
    }),
    command('send-notification', isNotice, (notice) => desktop.shell.notify(notice)),
    command('huawei-account-login', nothing, () => mainWindow.huaweiAccountLogin()),
    command('login-page-content-protection', isFlag, (isOn) =>
      mainWindow.setLoginPageContentProtection(isOn),
    ),

    command('appStartup', oneOf('on', 'off'), (choice) => desktop.shell.setStartsAtLogin(choice === 'on')),
    request('getAppStartup', nothing, null, () =>
      desktop.system === 'windows' ? desktop.shell.startsAtLogin() : null,
    ),
    request('get-os-version', nothing, { platform: '', release: '', arch: '', version: '' }, () => ({
      platform: process.platform,
      release: release(),
      arch: process.arch,
      version: configuration.version,
    })),
    request('get-machine-id', anything, '', (isRaw) => readMachineId(store, isRaw === true)),

    request(
      'get-network-status',
      nothing,
      false,
      async () => (await mainWindow.networkMonitor?.queryStatus()) ?? false,
    ),
    request(
      'get-network-monitor-status',
      nothing,
      {},
      () => mainWindow.networkMonitor?.getMonitorStatus() ?? {},
    ),
  ]
}
