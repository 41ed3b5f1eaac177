/**
 * Unlocking with the saved password, behind Touch ID. The prompt comes by itself, but once only each time that the
 * window is in front, and never while it is away: a window that locks as it is left waits until it is brought back.
 */
import { onScopeDispose, reactive, watch } from 'vue'
import { debounce, host, useBusEvents } from '@web/services'
import { useRootStore } from '@web/store'
import { canUseSystemCredential, isTouchIdAvailable, readSavedPassword } from '../keychain'

/** Coming to the front takes a few events. */
const SETTLED_AFTER_MS = 200
/** The prompt itself takes the focus for a moment. */
const AWAY_AFTER_MS = 500

export function useTouchId(submitPassword: (password: string) => Promise<unknown>) {
  const root = useRootStore()
  const touchId = reactive({ isAvailable: false, isUnlocking: false, isPasswordMissing: false, tryUnlock })
  let hasPrompted = false
  let waitsForForeground = false

  async function tryUnlock() {
    if (touchId.isUnlocking || !root.me?.email) return
    touchId.isUnlocking = hasPrompted = true
    const password = await readSavedPassword(root.me.email, { requirePrompt: true })
    if (root.lock) touchId.isPasswordMissing = !password
    if (root.lock && password) await submitPassword(password)
    touchId.isUnlocking = false
  }

  if (!canUseSystemCredential()) return touchId

  const promptSoon = debounce(async (isBack: boolean) => {
    if (!root.lock || touchId.isUnlocking) return
    touchId.isAvailable = Boolean(root.me?.email?.includes('@')) && (await isTouchIdAvailable())
    if (waitsForForeground && !isBack) return
    waitsForForeground = !document.hasFocus()
    if (touchId.isAvailable && root.lock && !waitsForForeground && !hasPrompted) await tryUnlock()
  }, SETTLED_AFTER_MS)
  const noteAway = debounce(() => {
    if (!touchId.isUnlocking && !document.hasFocus()) hasPrompted = false
  }, AWAY_AFTER_MS)

  watch(
    () => root.lock,
    (isLocked) => {
      touchId.isPasswordMissing = false
      if (isLocked) promptSoon(false)
      else hasPrompted = waitsForForeground = false
    },
    { immediate: true },
  )
  useBusEvents({
    'lock-defer-touch-id'() {
      waitsForForeground = true
      hasPrompted = false
      promptSoon.cancel()
      noteAway.cancel()
    },
  })

  const listening = new AbortController()
  window.addEventListener('focus', () => promptSoon(true), listening)
  window.addEventListener('blur', () => touchId.isUnlocking || noteAway(), listening)
  const stopHearing = host.listen(
    'main-process-messages',
    ({ type }) => type === 'main-window-show' && promptSoon(true),
  )
  onScopeDispose(() => {
    listening.abort()
    stopHearing()
    promptSoon.cancel()
    noteAway.cancel()
  })
  return touchId
}
