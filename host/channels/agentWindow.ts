/** What the agent's panel and the agent's window ask of the host. What the user has written there is never logged. */
import { isFlag, isRecord, isText, listOf, oneOf } from '@common/checks'
import type { DockConstraints } from '@common/host/windowMessages'
import type { HostBasics } from '../basics'
import type { ShortcutsManager } from '../shortcuts'
import { DockWidth } from '../windows/agent/dockWidth'
import type { AgentWindowController } from '../windows/agent/agentWindow'
import { command, nothing, request, sentBy, type Channel } from './ipcHub'
import { isAnchor, optional, shaped } from './shapes'

/**
 * Each field is optional: a request may carry a prompt, a session or memos, or simply ask for the
 * panel.
 */
const isRequest = shaped({
  memoUrls: optional(listOf(isText)),
  prompt: optional(isText),
  sessionId: optional(isText),
  insightId: optional(isText),
  fromTray: optional(isFlag),
  anchor: optional(isAnchor),
})

const isDockConstraints = (value: unknown): value is DockConstraints => isRecord(value)

/**
 * For the channels whose payload can hold what the user wrote, such as `prompt`. A new channel
 * with such content needs it too.
 */
const UNLOGGED = { isLogged: false }

interface Needs extends Pick<HostBasics, 'desktop' | 'store'> {
  agentWindow: AgentWindowController
  shortcutsManager: ShortcutsManager
  setAppMenu: () => void
}

/**
 * Binds each message name to a check of its payload and to the controller's method that does the
 * work. What concerns the agent's own page stands in the `sentBy('agent', …)` group, under names
 * as general as `close-window`; a new message meant for that page alone belongs there.
 */
export function agentWindowChannels(needs: Needs): readonly Channel[] {
  const { desktop, store, agentWindow, shortcutsManager, setAppMenu } = needs
  // Made once for the whole list, so the dock messages of all senders go through the same
  // instance.
  const dockWidth = new DockWidth(desktop)
  return [
    command('agentFeatureChange', isFlag, async (isOn) => {
      // Stands before the early return, so switching on asks for the preload even when the setting
      // is already on.
      if (isOn) agentWindow.schedulePreload()
      // An unchanged setting is not enough to stop here: while `isAllTold` is false, the menu and
      // the shortcut are still renewed.
      if (isOn === agentWindow.isEnabled && shortcutsManager.isAllTold) return
      // The choice is stored before the menu and the shortcut are renewed, so that neither is
      // built from the old one.
      store.set('agentFeatureEnabled', isOn)
      setAppMenu()
      await shortcutsManager.refreshAgentShortcut()
    }),
    command('agent-window:open', isRequest, (wanted) => agentWindow.show(wanted), UNLOGGED),
    request(
      'agent-window:transfer',
      shaped({ anchor: optional(isAnchor) }),
      false,
      (chat) => agentWindow.transfer(chat),
      UNLOGGED,
    ),
    command('agent-window:close', nothing, () => agentWindow.hide()),
    command('agent-window:query-state', nothing, () => agentWindow.notifyMainWindowState()),
    command('main-window:dock-constraints', isDockConstraints, (wanted, from) =>
      dockWidth.apply(from, wanted),
    ),

    ...sentBy('agent', [
      command('close-window', nothing, () => agentWindow.hide()),
      command('page-view', oneOf('rendered', 'painted'), () => agentWindow.onRendered()),
      command('agent-window:ready', nothing, (_, from) => agentWindow.markReady(from)),
      command('agent-window:set-on-top', shaped({ pinned: isFlag }), ({ pinned }) =>
        agentWindow.setAlwaysOnTop(pinned),
      ),
    ]),
  ]
}
