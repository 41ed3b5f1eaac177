/** Which Enter sends a message. Any other begins a new line. */
import { displayHotkey } from '@common/hotkeys'
import { isMac } from '@web/services'
import { useRootStore } from '@web/store'

export const isTouchPrimary = (): boolean => window.matchMedia?.('(pointer: coarse)').matches ?? false

/** There Enter never sends: the button does. */
export const usesTouchKeyboard = (): boolean =>
  isTouchPrimary() || /Android|iPhone|iPad|iPod|Mobile/i.test(navigator.userAgent)

function sendKeys(): string[] {
  const keys = [useRootStore().hotkeys.find(({ action }) => action === 'agentSend')?.key ?? []]
    .flat()
    .filter(Boolean)
  return keys.length ? keys : ['Enter']
}

const enterCombo = ({ shiftKey, metaKey, ctrlKey }: KeyboardEvent) =>
  `${shiftKey ? 'Shift+' : metaKey ? 'Meta+' : ctrlKey ? 'Ctrl+' : ''}Enter`

export const enterComboSends = (event: KeyboardEvent): boolean =>
  !usesTouchKeyboard() && sendKeys().includes(enterCombo(event))

export const sendHotkeyLabel = (): string =>
  sendKeys()
    .map((key) => displayHotkey(key, isMac()).replace('Meta', 'Ctrl').replaceAll('+', ' + '))
    .join(' / ')
