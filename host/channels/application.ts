/** What pages ask of the application as a whole. */
import { release } from 'node:os'
import { isRecord, isText, listOf, oneOf } from '@common/checks'
import type { ConsoleMethod, HostCommands } from '@common/host/messages'
import type { AppEvents } from '../app/appEvents'
import type { LinkOpener } from '../app/links'
import { readMachineId } from '../app/machineId'
import { isOwnLink } from '../app/singleInstance'
import type { HostBasics } from '../basics'
import { rendererLogger } from '../log/logging'
import type { BootRecovery } from '../recovery/bootState'
import { anything, command, nothing, request, type Channel } from './ipcHub'

/**
 * `satisfies` makes the compiler reject a name that `ConsoleMethod` lacks, while `as const` keeps
 * the exact names for the check below. A method added to the type but not here is not reported.
 */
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
/**
 * `method` later picks the function to call on `rendererLogger`, so it must be one of the listed
 * names before it gets there.
 */
const isConsoleLine = (value: unknown): value is HostCommands['page-console'] =>
  isRecord(value) && isConsoleMethod(value.method) && listOf(isText)(value.values)

/**
 * Icon and link may be absent, but a link that is present must be one of the client's own, since a
 * click hands it to `followNotice`. A notice with a web address as its link fails the check.
 */
const isNotice = (value: unknown): value is HostCommands['send-notification'] =>
  isRecord(value) &&
  isText(value.title) &&
  isText(value.body) &&
  (value.icon === undefined || isText(value.icon)) &&
  (value.link === undefined || isOwnLink(value.link))

interface Needs extends Pick<HostBasics, 'configuration' | 'desktop' | 'store' | 'translator'> {
  boot: BootRecovery
  events: AppEvents
  links: LinkOpener
  isOnline: () => Promise<boolean>
}

/**
 * Each entry joins a message name, a check of the payload and a handler; a `request` also gives a
 * value in the form of its answer before the handler, such as `{ ok: false }`. Console lines,
 * addresses and notices set `isLogged: false`, which a new channel with such content should do as
 * well.
 */
export function applicationChannels(needs: Needs): readonly Channel[] {
  const { boot, configuration, desktop, events, links, store, translator, isOnline } = needs
  return [
    command('page-console', isConsoleLine, ({ method, values }) => void rendererLogger[method](...values), {
      isLogged: false,
    }),

    command('boot-recovery:ack', nothing, () => void boot.acknowledgeBoot()),
    request('boot-recovery:plant-test-crash', nothing, { ok: false }, () => {
      // The mark is stored before the client ends, so it is there for the next start. The ending
      // is not awaited; the answer is returned at once.
      store.set('allWindows', { bootRecoveryTest: true })
      void events.endAtOnce()
      return { ok: true }
    }),

    command('appEnvConfig', isRecord, (constants) => void store.set('appConfig', constants)),
    command('restartApp', nothing, () => events.restart()),
    // The opener logs the address itself, without the query that may sign it.
    command('openUrl', isText, (address, from) => links.open(address, from), { isLogged: false }),
    command('appRate', nothing, async () => {
      // Without a configured store address the command does nothing.
      if (configuration.storeAddress) await desktop.shell.openAddress(configuration.storeAddress)
    }),
    command(
      'send-notification',
      isNotice,
      ({ link, ...notice }) => {
        // Borrows the text of the tray menu for the notice's button. `click` is added only when
        // there is a link; otherwise the spread of undefined adds nothing.
        const label = translator.$t('electron.menu.tray.open').trim()
        desktop.shell.notify({
          ...notice,
          ...(link && { click: { label, run: () => events.followNotice(link) } }),
        })
      },
      { isLogged: false },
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

    request('get-network-status', nothing, false, isOnline),
  ]
}
