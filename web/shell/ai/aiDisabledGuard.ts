import { snackbarService } from '@web/kit'
import { eventBus, eventTracker } from '@web/services'
import { useRootStore } from '@web/store'
import { translate } from '../i18n'
import { openSheet } from '../sheets'
import { isAiEnabled, reloadAiEnabled } from './aiMasterSwitch'

/** Where the user came from. */
export type AiEntry = 'deeplink' | 'notification' | 'shortcut' | 'api'

const NOTICE_MS = 5000

let hasNoticed = false

function showNotice(entry: AiEntry) {
  let isHandled = false
  const handleOnce = (event: string, then?: () => void) => () => {
    if (isHandled) return
    isHandled = true
    eventTracker.track(event, { entry })
    then?.()
  }
  eventTracker.track('ai_disabled_popup_view', { entry })
  snackbarService.show({
    message: translate('aiMasterSwitch.disabledSnackbar'),
    buttonText: translate('aiMasterSwitch.goEnable'),
    duration: NOTICE_MS,
    closable: true,
    onButtonClick: handleOnce('ai_disabled_popup_enable', () =>
      openSheet('settings', { initialTab: 'ai.settings' }),
    ),
    onClose: handleOnce('ai_disabled_popup_dismiss'),
  })
}

/** True when AI is switched off and the caller must stop. The user is told once in the life of a page. */
export function guardAiDisabledEntry(entry: AiEntry = 'deeplink', { silent = false } = {}): boolean {
  if (isAiEnabled()) return false
  useRootStore().setSelectedSource('')
  if (!silent && !hasNoticed) {
    hasNoticed = true
    showNotice(entry)
  }
  return true
}

/** The service said that AI is off. A page that did not know yet learns it in a moment, and what is open closes. */
export function handleAiDisabledApiError(entry: AiEntry = 'api'): boolean {
  const isNews = isAiEnabled()
  void reloadAiEnabled().then((isEnabled) => {
    if (!isNews || isEnabled) return
    eventBus.emit('aiMaster:disabled')
    guardAiDisabledEntry(entry)
  })
  return guardAiDisabledEntry(entry)
}

/** Another device may have switched AI off while this page was hidden. */
export async function refreshAiMasterOnForeground(): Promise<boolean> {
  const isEnabled = await reloadAiEnabled()
  if (!isEnabled) eventBus.emit('aiMaster:disabled')
  return isEnabled
}

export function resetAiDisabledPopupSession(): void {
  hasNoticed = false
}
