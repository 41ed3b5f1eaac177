import { today } from '@common/dates'
import { mergeHotkeys } from '@common/hotkeys'
import { ApiClient, isMac } from '@web/services'
import { keep, type RootState, type StoredFields } from './state'

/** How this device looks and behaves, and whether it is locked. */
export function preferencesPart(state: RootState) {
  const setLock = (lock: 0 | 1) => {
    keep(state, 'lock', lock)
    console.info(lock ? '锁屏' : '解锁', today(Date.now()))
  }

  return {
    setTheme: (theme: StoredFields['theme']) => keep(state, 'theme', theme),
    setSidebarShow: (isShown: 0 | 1) => keep(state, 'sidebarShow', isShown),
    setTrayPinned: (isPinned: boolean) => keep(state, 'trayPinned', isPinned),
    setStartUp: (isOn: boolean) => keep(state, 'startUp', isOn),

    saveHotkeys: (hotkeys: unknown) => keep(state, 'hotkeys', mergeHotkeys(hotkeys, isMac())),

    setPasswordCode: (code: string) => keep(state, 'passwordCode', code),
    setLock,
    /** Locks this page alone: a browser's tab that was loaded anew must not lock the one where somebody writes. */
    lockPage: () => void (state.lock = 1),
    /** Asks the service whether this is the account's password, which opens the lock. */
    checkPassword: (password: string) =>
      ApiClient.post('/user/check_password/', { password }, { silent: true }),
  }
}
