/**
 * Opens instead of the client after several starts that failed. Nothing of the client runs: what made it
 * fail could make this fail too. So the settings are not read, and the page keeps nothing.
 */
import type { RecoveryResult } from '@common/host/messages'
import type { Program } from '../app/program'
import { command, IpcHub, nothing, request, type Channel } from '../channels/ipcHub'
import type { HostConfiguration } from '../configuration'
import type { Desktop, DesktopWindow } from '../platform/desktop'
import { handleAppScheme } from '../session/appScheme'
import { textIn } from '../translator'
import { centreOnPrimary } from '../windows/placement'
import { backupAndWipe } from './backup'
import type { BootRecovery } from './bootState'
import type { LogBootError } from './errorLog'

const SIZE = { width: 520, height: 420 }
/** The answer must reach the page before the process ends. */
const RELAUNCH_DELAY = 200

export interface RecoveryOptions {
  desktop: Desktop
  configuration: HostConfiguration
  boot: BootRecovery
  program: Program
  logBootError: LogBootError
}

export function startRecovery(options: RecoveryOptions): DesktopWindow {
  const { desktop, configuration, program, logBootError } = options
  const hub = new IpcHub({
    info: () => undefined,
    warn: logBootError,
    error: (_, error) => logBootError(error),
  })
  hub.register(recoveryChannels(options))
  desktop.session.serve('kovra', handleAppScheme(configuration, desktop.system))
  const window = desktop.createWindow({
    role: 'recovery',
    title: 'kovra',
    bounds: centreOnPrimary(desktop, SIZE),
    background: '#f7f6f4',
  })
  hub.listenTo(window)
  window.on('ready', () => window.show())
  window.on('close-request', () => window.destroy())
  window.on('closed', () => program.exit(0))
  window.on('page-crashed', ({ reason }) => {
    logBootError(new Error(`The recovery page ended: ${reason}`))
    window.reload()
  })
  window.on('page-failed', ({ reason }) => {
    logBootError(new Error(`The recovery page did not load: ${reason}`))
    void offerNormalStart(options)
  })
  window.load('kovra://./recovery.html')
  return window
}

function recoveryChannels(options: RecoveryOptions): readonly Channel[] {
  const { boot, program } = options
  let isBusy = false
  const relaunchSoon = (): void => void setTimeout(() => program.relaunch(), RELAUNCH_DELAY)

  return [
    command('boot-recovery:ready', nothing, () => boot.clearShellFailures()),

    request('boot-recovery:retry', nothing, { ok: false }, () => {
      if (!boot.setRetryOnce()) return { ok: false }
      relaunchSoon()
      return { ok: true }
    }),

    request('boot-recovery:backup-and-wipe', nothing, { ok: false }, async (): Promise<RecoveryResult> => {
      if (isBusy) return { ok: false, error: 'busy' }
      isBusy = true
      try {
        const result = await backupAndWipe(options)
        if (result.ok) relaunchSoon()
        return result
      } finally {
        isBusy = false
      }
    }),
  ]
}

/** The recovery itself can't open: a normal start is all that is left, and it deletes nothing. */
export async function offerNormalStart({
  desktop,
  boot,
  program,
  logBootError,
}: RecoveryOptions): Promise<void> {
  const language = Intl.DateTimeFormat().resolvedOptions().locale
  try {
    await desktop.dialogs.showMessage({
      kind: 'warning',
      title: 'kovra',
      message: textIn(language, 'hostBoxes.recoveryFailed.message'),
      buttons: [textIn(language, 'hostBoxes.recoveryFailed.retry')],
    })
  } catch (error) {
    logBootError(error)
  }
  if (boot.acknowledgeBoot()) program.relaunch()
  else program.exit(0)
}
