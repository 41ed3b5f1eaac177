import { onScopeDispose } from 'vue'
import type { CloseDecision } from '@common/host/windowMessages'
import type { KoEditorMethods } from '@web/editor'
import { host } from '@web/services'

/** The page's side of closing the window: the host asks first, and asks the user where an edit would be lost. */
export function useCloseHandshake(
  editor: () => KoEditorMethods | null | undefined,
  hasDraft: () => boolean,
): void {
  async function mayClose(action: CloseDecision): Promise<boolean> {
    if (action === 'discard') editor()?.deleteDraft()
    // Without an editor the edit has been stored since the user was asked.
    return action === 'save' ? ((await editor()?.onSubmit()) ?? true) : action === 'discard'
  }

  async function onCloseDecision({ action }: { action: CloseDecision }) {
    if (await mayClose(action).catch(() => false)) return host.send('pin-window:close-ready')
    host.send('pin-window:close-cancelled')
    editor()?.focus()
  }

  onScopeDispose(
    host.listen('pin-window:before-close', () =>
      host.send(editor() && hasDraft() ? 'pin-window:unsaved' : 'pin-window:close-ready'),
    ),
  )
  onScopeDispose(host.listen('pin-window:close-decision', onCloseDecision))
}
