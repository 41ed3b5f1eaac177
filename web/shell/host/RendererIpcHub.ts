/**
 * The main window's end of the messages between host and page. It runs while the home page is open: the
 * host hears who the user is and how the client looks, and each of its messages finds its handler. Features
 * bring handlers for theirs (`hostMessages` in `feature.ts`).
 */
import { watch } from 'vue'
import { envConfig } from '@common/pages/envConfig'
import { host } from '@web/services'
import { useAppStore, useRootStore } from '@web/store'
import { features, type HostMessageHandlers } from '../features'
import { mainWindowMessages } from './mainWindowMessages'

const twoLetters = (language: string | undefined) => (language || 'zh').slice(0, 2).toLowerCase()

/** Answers a function that ends it. */
export function startRendererIpcHub(): () => void {
  const handlers: HostMessageHandlers = Object.assign(
    {},
    mainWindowMessages,
    ...features.map((feature) => feature.hostMessages),
  )
  const stop = host.listen('main-process-messages', ({ type, data }) => {
    const handler = handlers[type] as ((data: unknown) => unknown) | undefined
    if (!handler) return console.warn(`No handler registered for ${type}`)
    void (async () => handler(data))().catch((error: unknown) =>
      console.error(`Error handling ${type}:`, error),
    )
  })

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
    stopFollowing()
    stopTellingSpelling()
    host.send('deep-link:detach')
    host.send('handled-messages', [])
  }
}
