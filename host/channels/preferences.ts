/** What the main page tells the host of the user and of their preferences. */
import { isFlag, isRecord, isText, oneOf } from '@common/checks'
import type { HostCommands, HotkeyRecord } from '@common/host/messages'
import type { AppManager } from '../app/appManager'
import { withoutSecrets } from '../log/redaction'
import { logProxyPolicyEvent, parseProxyFlag } from '../session/proxy'
import { command, nothing, request, type Channel } from './ipcHub'

const isUserOrNobody = (value: unknown): value is HostCommands['appUser'] =>
  value === '' || value === undefined || value === null || isRecord(value)

const isHotkeyList = (value: unknown): value is readonly HotkeyRecord[] =>
  Array.isArray(value) && value.every((hotkey) => isRecord(hotkey) && isText(hotkey.action))

const isProxyFlag = (value: unknown): value is boolean | string | number =>
  ['boolean', 'string', 'number'].includes(typeof value)

export const preferenceChannels = (app: AppManager): readonly Channel[] => [
  command('appUser', isUserOrNobody, (user) => {
    // The file is readable text, and the record holds the session.
    app.store.set('user', user ? withoutSecrets(user) : '')
    if (!user || !user.id) return app.tray.remove()
    app.tray.create()
    const language = isText(user.language) ? user.language.trim() : ''
    if (language) app.languageChange(language.slice(0, 2))
  }),

  command('appLanguageChange', isText, (language) => app.languageChange(language)),

  command('appDarkModeToggle', isText, (theme) => app.changeTheme(theme)),

  command('trayFeatureChange', oneOf('newNote', 'openApp', 'openAgent', 'close'), (feature) => {
    app.store.set('trayFeature', feature)
    if (feature === 'close') app.tray.remove()
    else app.tray.create()
  }),

  command(
    'setNewNoteCloseAfterPublish',
    isFlag,
    (isOn) => void app.store.set('newNoteCloseAfterPublish', isOn),
  ),
  request('getNewNoteCloseAfterPublish', nothing, false, () =>
    app.store.get('newNoteCloseAfterPublish', false, isFlag),
  ),

  command('setDisableSystemProxy', isProxyFlag, async (value) => {
    const flag = parseProxyFlag(value)
    if (flag === app.webSession.getDisableSystemProxySetting())
      return logProxyPolicyEvent('ipc:setDisableSystemProxy:skip', flag)
    app.store.set('disableSystemProxy', flag)
    app.shared.disableSystemProxy = flag
    await app.webSession.applyProxyPolicy(flag, 'ipc')
    logProxyPolicyEvent('ipc:setDisableSystemProxy', flag)
  }),
  request('getDisableSystemProxy', nothing, true, () => {
    const flag = app.webSession.getDisableSystemProxySetting()
    logProxyPolicyEvent('ipc:getDisableSystemProxy', flag)
    return flag
  }),

  command('hotkey-change', isHotkeyList, async (hotkeys) => {
    app.store.set('hotkeys', hotkeys)
    await app.shortcutsManager.updateShortcuts(hotkeys)
    app.setAppMenu()
  }),
]
