/** What the page of a pinned memo asks for its window, and the main page for a new one. */
import { isFlag, isNumber, isText, type Check } from '@common/checks'
import type { HostCommands } from '@common/host/messages'
import type { PinnedWindow } from '../windows/pinned/pinnedWindow'
import type { WindowManager } from '../windows/windowManager'
import { anything, command, nothing, request, sentBy, type Channel } from './ipcHub'
import { isAnchor, isSlug, optional, shaped } from './shapes'

const isPinRequest = shaped({
  slug: isSlug,
  localSlug: optional(isText),
  height: optional(isNumber),
  anchor: optional(isAnchor),
})
const isHeightRequest = shaped({
  height: isNumber,
  initial: optional(isFlag),
  grow: optional(isFlag),
  title: optional(isText),
})
const namesMemo = shaped({ slug: isSlug })

export function pinnedMemoChannels(windowManager: WindowManager): readonly Channel[] {
  const { mainWindow, pinWindow, registry } = windowManager

  /** A command about the window that sends it. */
  const own = <Name extends keyof HostCommands>(
    name: Name,
    isPayload: Check<HostCommands[Name]>,
    run: (pinned: PinnedWindow, payload: HostCommands[Name]) => unknown,
  ): Channel =>
    command(name, isPayload, async (payload, from) => {
      const pinned = pinWindow.of(from)
      if (pinned) await run(pinned, payload)
    })

  return [
    command('pin-memo-to-desk', isPinRequest, ({ slug, localSlug, height, anchor }) =>
      pinWindow.pin({ slug, localSlug, height, anchor }),
    ),
    // Every page says so; this one is shown when it has its memo.
    ...sentBy('pinned-memo', [command('page-view', anything, () => undefined, { isLogged: false })]),
    own('pin-window:ready', nothing, (pinned) => (pinned.isReady = true)),
    own('show-memo-window', isHeightRequest, (pinned, wanted) => pinned.fitMemo(wanted)),
    own('pin-window:min-height', shaped({ minHeight: isNumber }), (pinned, { minHeight }) =>
      pinned.setEditMinHeight(minHeight),
    ),
    own('pin-window:slug-changed', namesMemo, ({ win }, { slug }) => registry.updateSlug(win.id, slug)),
    own('pin-window:new-note', nothing, ({ win }) => windowManager.replacePinWithNewNote(win)),
    own('set-window-on-top', shaped({ pinned: isFlag }), ({ win }, { pinned }) => win.setOnTop(pinned)),
    request('request-window-state', nothing, { isAlwaysOnTop: false }, (_, from) => ({
      isAlwaysOnTop: from.state.isOnTop,
    })),

    ...sentBy('pinned-memo', [own('close-window', nothing, ({ closing }) => closing.requestClose())]),
    command('show-main-window', nothing, () => mainWindow.showWindow()),
    own('pin-window:close-ready', nothing, ({ closing }) => closing.confirmClose()),
    own('pin-window:close-cancelled', nothing, ({ closing }) => closing.cancelClose()),
    own('pin-window:unsaved', nothing, ({ closing }) => closing.askUnsavedDecision()),
    own('memo-deleted', nothing, (pinned) => pinned.onMemoDeleted()),
    own('memo-delete-undone', nothing, (pinned) => pinned.onMemoDeleteUndone()),

    command('sync-now', nothing, () => mainWindow.syncNow()),
    command('open-memo-in-main', namesMemo, ({ slug }) => mainWindow.openMemo(slug)),
    // A tag is a piece of a memo.
    command('tag-clicked', isText, (tag) => mainWindow.tagClicked(tag), { isLogged: false }),
  ]
}
