import { keyCodeToName, normalizeHotkey, type HotkeyAction } from '@common/hotkeys'
import { isAnySurfaceOpen, isComposing } from '@web/kit'
import { eventBus } from '@web/services'
import { useRootStore } from '@web/store'
import { features, type Feature } from '../features'
import { openSheet } from '../sheets'
import { showMemos } from './homeCommands'
import { toggleSidebar } from './sidebar'

const WRITTEN_IN = 'input, textarea, select, [contenteditable]:not([contenteditable="false"])'

/** Behind an open sheet the page stays as it is. */
const onPage = (run: () => void) => () => {
  if (!isAnySurfaceOpen()) run()
}

/** What the home page itself does. The views in it take the focus when they hear that. */
export const ownHotkeys: Feature['hotkeys'] = {
  toggleSidebar: onPage(toggleSidebar),
  edit: onPage(() => {
    if (!useRootStore().selected_source) eventBus.emit('editFocus')
  }),
  search: onPage(() => {
    const { selected_source } = useRootStore()
    if (!selected_source || ['search', 'wechat'].includes(selected_source)) eventBus.emit('searchMemo')
  }),
  home: onPage(() => {
    const root = useRootStore()
    if (!root.selected_source && !root.chosenTag) return
    showMemos()
  }),
}

function pressedKeys(event: KeyboardEvent): string[] {
  const held = { Meta: event.metaKey, Ctrl: event.ctrlKey, Alt: event.altKey, Shift: event.shiftKey }
  const named = (key: string, modifiers: string[]) => normalizeHotkey([...modifiers, key].join('+'))
  const modifiers = Object.entries(held).flatMap(([name, isHeld]) => (isHeld ? [name] : []))
  const name = keyCodeToName(event.keyCode) ?? ''
  const pressed = [named(name, modifiers)]
  // "Ctrl and /" means the sign, also where a keyboard has it behind Shift. There an editor may know the keys by another name.
  // French ones have "\" behind AltGr, which the client's web view doesn't tell. Arabic ones have signs behind letters, which
  // go first.
  const isShifted = (event.shiftKey || event.key === '\\') && !/^[A-Z]$/.test(name)
  if (isShifted && /^[^\p{L}\d\s+]$/u.test(event.key) && !event.defaultPrevented)
    pressed.push(
      named(
        event.key,
        modifiers.filter((name) => name !== 'Shift'),
      ),
    )
  return pressed
}

/**
 * Runs what the page and its features do for the user's hotkeys, wherever the focus is. Nothing happens behind the
 * lock screen, or while an input method puts a word together. Answers a function that ends it.
 */
export function listenToHotkeys(): () => void {
  const handlers: Partial<Record<HotkeyAction, () => unknown>> = Object.assign(
    {},
    ownHotkeys,
    ...features.map((feature) => feature.hotkeys),
  )
  const root = useRootStore()
  const onKeydown = (event: KeyboardEvent) => {
    if (root.lock || isComposing(event)) return
    const pressed = pressedKeys(event)
    for (const { action, key } of root.hotkeys) {
      const run = handlers[action]
      // The editors' own keys are lists, and theirs alone.
      if (!run || typeof key !== 'string' || !key || !pressed.includes(normalizeHotkey(key))) continue
      event.preventDefault()
      event.stopPropagation()
      run()
    }
    const isWriting = event.target instanceof Element && event.target.closest(WRITTEN_IN)
    if (event.key === '?' && !isWriting) openSheet('shortcuts')
  }
  window.addEventListener('keydown', onKeydown)
  return () => window.removeEventListener('keydown', onKeydown)
}
