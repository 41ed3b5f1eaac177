/** The tools of those who make the client. */
import { choiceRow, type ListItemDescriptor, messageBoxConfirm, snackbarService, switchRow } from '@web/kit'
import { type ApiEnvironment, host } from '@web/services'
import { translate } from '@web/shell/i18n'
import { useApiEnvStore, useNetworkDebugStore, useRootStore } from '@web/store'
import { useDebugConsoleStore } from './debugConsoleStore'

const say = (key: string) => translate(`components.sheetPages.preferences.${key}`)

function changeEnvironment(environment: ApiEnvironment) {
  useApiEnvStore().updateApiEnv(environment)
  snackbarService.success(say('envChangeSuccess'))
}

async function handleBootRecoveryTestCrash() {
  const isAgreed = await messageBoxConfirm(say('bootRecoveryTestCrashConfirm'), {
    title: say('bootRecoveryTestCrash'),
    type: 'danger',
    confirmButtonText: say('bootRecoveryTestCrashExit'),
  })
  if (!isAgreed) return
  try {
    const { ok } = await host.request('boot-recovery:plant-test-crash')
    if (!ok) snackbarService.info(say('bootRecoveryTestCrashDevRefused'))
  } catch (error) {
    console.error('boot recovery test crash failed', error)
  }
}

export function internalRows(): ListItemDescriptor[] {
  if (!useRootStore().is_internal) return []
  const networkDebug = useNetworkDebugStore()
  const debugConsole = useDebugConsoleStore()
  const ofStaff = [
    choiceRow(
      say('env'),
      [
        ['prod', say('env_production')],
        ['test', say('env_development')],
        ['pre', say('env_pre')],
      ],
      useApiEnvStore().env,
      changeEnvironment,
    ),
    switchRow(translate('pages.Account.networkDebug'), networkDebug.enabled, networkDebug.updateEnabled),
  ]
  return [
    ...(useRootStore().me?.internal ? ofStaff : []),
    ...(host.kind === 'desktop'
      ? [{ key: 'crash', title: say('bootRecoveryTestCrash'), onClick: handleBootRecoveryTestCrash }]
      : []),
    switchRow(say('showDebugConsole'), debugConsole.enabled, debugConsole.updateEnabled),
  ]
}
