/** What the main page asks for its own window. */
import { isFlag, isText, listOf, oneOf } from '@common/checks'
import type { UntilReady } from '../app/untilReady'
import type { MainWindowController } from '../windows/mainWindow'
import { anything, command, nothing, request, sentBy, type Channel } from './ipcHub'

interface Needs {
  mainWindow: MainWindowController
  deepLinks: UntilReady<string>
}

export const mainWindowChannels = ({ mainWindow, deepLinks }: Needs): readonly Channel[] =>
  sentBy('main', [
    command('page-view', oneOf('rendered', 'painted'), (stage, from) =>
      mainWindow.firstShow.onPageView(from, stage),
    ),
    command('handled-messages', listOf(isText), (types) => mainWindow.takeHandledMessages(types)),

    command('deep-link:ready', nothing, () => deepLinks.setConsumer((link) => mainWindow.openDeepLink(link))),
    command('deep-link:detach', nothing, () => deepLinks.clearConsumer()),

    command('reload', nothing, () => mainWindow.reload()),
    command('goBack', nothing, (_, from) => from.goBack()),
    command('goForward', nothing, (_, from) => from.goForward()),
    command('pinMain', anything, () => mainWindow.pinWindow()),
    command('openNewWindow', isText, (address) => mainWindow.openNewWindow(address)),
    command('huawei-account-login', nothing, () => mainWindow.huaweiAccountLogin()),
    command('login-page-content-protection', isFlag, (isOn) =>
      mainWindow.setLoginPageContentProtection(isOn),
    ),
    request('get-window-bounds', nothing, null, (_, from) => from.state.bounds),
    request(
      'get-network-monitor-status',
      nothing,
      {},
      () => mainWindow.networkMonitor?.getMonitorStatus() ?? {},
    ),
  ])
