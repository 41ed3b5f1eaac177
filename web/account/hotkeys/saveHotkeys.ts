import {
  bindingOf,
  defaultHotkeys,
  type HotkeyAction,
  type HotkeyBinding,
  normalizeHotkey,
} from '@common/hotkeys'
import { snackbarService } from '@web/kit'
import { host, isMac } from '@web/services'
import { translate } from '@web/shell/i18n'
import { useRootStore } from '@web/store'
import { keysOf } from './captureKey'

/** Editors and the other windows follow the store. */
export function saveHotkeys(hotkeys: readonly HotkeyBinding[]): void {
  const root = useRootStore()
  root.saveHotkeys(hotkeys)
  host.send('hotkey-change', root.hotkeys)
}

function withKey(
  hotkeys: readonly HotkeyBinding[],
  action: HotkeyAction,
  key: HotkeyBinding['key'],
): HotkeyBinding[] {
  const isKnown = hotkeys.some((binding) => binding.action === action)
  if (!isKnown) return [...hotkeys, bindingOf(action, key)]
  return hotkeys.map((binding) => (binding.action === action ? { ...binding, key } : binding))
}

/** Gives an action another key. One that the desktop refuses is reported, and the old one comes back. */
export async function changeHotkey(action: HotkeyAction, key: HotkeyBinding['key']): Promise<void> {
  const root = useRootStore()
  const before = root.hotkeys
  saveHotkeys(withKey(before, action, key))
  if (host.kind !== 'desktop') return
  const refused = await host.request('get-refused-hotkeys')
  // Where the desktop hears no keys at all, another one would be no better.
  if (!refused.some((hotkey) => hotkey.action === action && hotkey.reason === 'taken')) return
  const former = before.find((binding) => binding.action === action)
  saveHotkeys(
    former
      ? withKey(root.hotkeys, action, former.key)
      : root.hotkeys.filter((other) => other.action !== action),
  )
  snackbarService.error(translate('pages.Hotkey.refused', { key: String(key) }))
}

const summaryOf = (hotkeys: readonly HotkeyBinding[]) =>
  hotkeys
    .flatMap((binding) => keysOf(binding).map((key) => `${binding.action} ${normalizeHotkey(key)}`))
    .sort()
    .join('\n')

export const areDefaultHotkeys = (hotkeys: readonly HotkeyBinding[]): boolean =>
  summaryOf(hotkeys) === summaryOf(defaultHotkeys(isMac()))
