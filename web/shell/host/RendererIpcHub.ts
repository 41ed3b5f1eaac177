/**
 * The main window's end of the messages between host and page. It runs while the home page is open: the
 * host hears who the user is and how the client looks, and each of its messages finds its handler. Features
 * bring handlers for theirs (`hostMessages` in `feature.ts`).
 */
import { watch } from 'vue'
import type { MainEnvelope } from '@common/host/messages'
import { envConfig } from '@common/pages/envConfig'
import { host } from '@web/services'
import { useAppStore, useRootStore } from '@web/store'
import { features, type HostMessageHandlers } from '../features'
import { isPageLocked } from '../lock'
import { mainWindowMessages } from './mainWindowMessages'

/** Nothing opens behind the lock screen. The last of these is carried out once the user has unlocked the page. */
const OPENING: readonly MainEnvelope['type'][] = [
  'openMemo',
  'tagClicked',
  'open-deep-link',
  'open-notice',
  'load-account',
  'open-feedback',
  'open-help',
  'show-update-window',
  'agent-window-hotkey',
  'clear',
  'logout',
]

const twoLetters = (language: string | undefined) => (language || 'zh').slice(0, 2).toLowerCase()

/** Answers a function that ends it. */
export function startRendererIpcHub(): () => void {
  const handlers: HostMessageHandlers = Object.assign(
    {},
    mainWindowMessages,
    ...features.map((feature) => feature.hostMessages),
  )
  let waitingForUnlock: MainEnvelope | null = null

  function handle(envelope: MainEnvelope): void {
    const { type, data } = envelope
    if (isPageLocked() && OPENING.includes(type)) return void (waitingForUnlock = envelope)
    const handler = handlers[type] as ((data: unknown) => unknown) | undefined
    if (!handler) return console.warn(`No handler registered for ${type}`)
    void (async () => handler(data))().catch((error: unknown) =>
      console.error(`Error handling ${type}:`, error),
    )
  }
  const stop = host.listen('main-process-messages', handle)
  const stopWaiting = watch(
    isPageLocked,
    () => {
      const envelope = waitingForUnlock
      waitingForUnlock = null
      if (envelope) handle(envelope)
    },
    // The views are back by then.
    { flush: 'post' },
  )

  const root = useRootStore()
  // The host shows the user's windows, tray and menus, and closes them when the user is gone.
  const stopFollowing = watch(
    () => root.me,
    (me) => host.send('appUser', me ?? ''),
  )
  const stopTellingSpelling = watch(
    () => useAppStore().isSpelling,
    (isOn) => host.send('setSpellChecking', isOn),
    { immediate: true },
  )
  host.send('handled-messages', Object.keys(handlers))
  host.send('deep-link:ready')
  host.send('appLanguageChange', twoLetters(root.me?.language))
  host.send('appDarkModeToggle', root.theme)
  host.send('appUser', root.me ?? '')
  host.send('hotkey-change', root.hotkeys)
  host.send('appEnvConfig', envConfig)

  return () => {
    stop()
    stopWaiting()
    stopFollowing()
    stopTellingSpelling()
    host.send('deep-link:detach')
    host.send('handled-messages', [])
  }
}
