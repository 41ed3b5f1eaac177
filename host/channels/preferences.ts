/** What the main page tells the host of the user and of their preferences. */
import { isFlag, isRecord, isText, oneOf } from '@common/checks'
import type { HostCommands, HotkeyRecord } from '@common/host/messages'
import type { AppTray } from '../app/tray'
import type { HostBasics } from '../basics'
import { withoutSecrets } from '../log/redaction'
import { logProxyPolicyEvent, parseProxyFlag } from '../session/proxy'
import type { WebSession } from '../session/webSession'
import type { ShortcutsManager } from '../shortcuts'
import type { WindowManager } from '../windows/windowManager'
import { command, nothing, request, type Channel } from './ipcHub'

const isUserOrNobody = (value: unknown): value is HostCommands['appUser'] =>
  value === '' || value === undefined || value === null || isRecord(value)

const isHotkeyList = (value: unknown): value is readonly HotkeyRecord[] =>
  Array.isArray(value) && value.every((hotkey) => isRecord(hotkey) && isText(hotkey.action))

const isProxyFlag = (value: unknown): value is boolean | string | number =>
  ['boolean', 'string', 'number'].includes(typeof value)

interface Needs extends Pick<HostBasics, 'desktop' | 'store' | 'shared' | 'translator'> {
  tray: AppTray
  windowManager: WindowManager
  webSession: WebSession
  shortcutsManager: ShortcutsManager
  languageChange: (code: string) => void
  changeTheme: (theme: string) => void
  setAppMenu: () => void
}

export const preferenceChannels = ({
  desktop,
  store,
  shared,
  translator,
  tray,
  windowManager,
  webSession,
  shortcutsManager,
  languageChange,
  changeTheme,
  setAppMenu,
}: Needs): readonly Channel[] => [
  command(
    'appUser',
    isUserOrNobody,
    (user) => {
      const former = store.get('user')
      if (isRecord(former) && (!user || user.id !== former.id)) void webSession.forgetPictures()
      // The file is readable text, and the record holds the session.
      store.set('user', user ? withoutSecrets(user) : '')
      windowManager.setUser(user ? user.id : undefined)
      if (!user || !user.id) return tray.remove()
      tray.create()
      const language = isText(user.language) ? user.language.trim() : ''
      // The record comes again with each of its changes: the variant that the user has just chosen stays.
      if (language && language !== translator.locale) languageChange(language.slice(0, 2))
    },
    // Name and address must not stay in a log once the account is deleted.
    { isLogged: false },
  ),

  command('appLock', isFlag, (isLocked) => void (shared.isLocked = isLocked)),

  command('appLanguageChange', isText, (language) => languageChange(language)),

  command('appDarkModeToggle', isText, (theme) => changeTheme(theme)),

  command('trayFeatureChange', oneOf('newNote', 'openApp', 'openAgent', 'close'), (feature) => {
    store.set('trayFeature', feature)
    tray.updateIcon()
  }),

  command('setNewNoteCloseAfterPublish', isFlag, (isOn) => void store.set('newNoteCloseAfterPublish', isOn)),
  request('getNewNoteCloseAfterPublish', nothing, false, () =>
    store.get('newNoteCloseAfterPublish', false, isFlag),
  ),

  command('setDisableSystemProxy', isProxyFlag, async (value) => {
    const flag = parseProxyFlag(value)
    if (flag === webSession.getDisableSystemProxySetting())
      return logProxyPolicyEvent('ipc:setDisableSystemProxy:skip', flag)
    store.set('disableSystemProxy', flag)
    shared.disableSystemProxy = flag
    await webSession.applyProxyPolicy(flag, 'ipc')
    logProxyPolicyEvent('ipc:setDisableSystemProxy', flag)
  }),
  request('getDisableSystemProxy', nothing, true, () => {
    const flag = webSession.getDisableSystemProxySetting()
    logProxyPolicyEvent('ipc:getDisableSystemProxy', flag)
    return flag
  }),

  command('hotkey-change', isHotkeyList, async (hotkeys) => {
    store.set('hotkeys', hotkeys)
    await shortcutsManager.updateShortcuts(hotkeys)
    setAppMenu()
  }),
  command('hotkey-capture', isFlag, (isCapturing) => shortcutsManager.pause(isCapturing)),
  request('get-refused-hotkeys', nothing, [], () => shortcutsManager.refusedActions()),

  command('setSpellChecking', isFlag, (isOn) => desktop.session.setSpellChecking(isOn)),
]
