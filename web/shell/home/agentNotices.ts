/**
 * Two notices tell of the agent: an announcement over the home page, once on a device, and a note about the entry
 * there, once for each user. Whoever has closed one of them doesn't meet the other. Neither comes while something lies
 * over the memos, a menu too, or while somebody writes, and both give way to what the service announces.
 */
import { ref, watch, type Ref } from 'vue'
import { useListener } from '@web/services'
import { isWriting, WRITTEN_IN } from '@web/services/page/writing'
import { asText, asTexts, storedValue, useAppStore, useRootStore } from '@web/store'
import { useAnnouncementStore } from '@web/store/modules/announcement'
import { isAiEnabled } from '../ai'

/** The store's list leaves with the account. This one is still there when the user signs in again. */
const explainedOnDevice = storedValue('device:agent_entry_explained', asTexts())
const announced = storedValue('single_memo_insight_announce_seen', asText())

const PHONE = /Android|webOS|iPhone|iPad|iPod|BlackBerry|OpenHarmony|IEMobile|Opera Mini/i
const NARROWEST = 768

const userId = () => String(useRootStore().me?.id ?? '')

export const isAgentExplained = (): boolean =>
  [...useAppStore().agentEntryExplainedUsers, ...explainedOnDevice.read()].includes(userId())

/** Whether the announcement is still to come here. The note waits for it. */
export const isAnnouncementDue = (): boolean =>
  userId() !== '' &&
  isAiEnabled() &&
  announced.read() !== '1' &&
  !isAgentExplained() &&
  !PHONE.test(navigator.userAgent) &&
  document.body.clientWidth > NARROWEST

/** The user has closed one of the two. */
export function noteAgentExplained(): void {
  if (!isAgentExplained()) explainedOnDevice.write([...explainedOnDevice.read(), userId()])
  useAppStore().markAgentEntryExplained(userId())
}

export function noteAnnounced(): void {
  announced.write('1')
  noteAgentExplained()
}

const CHECK_MS = 250
const NOTICE = '[data-agent-notice]'
const SURFACES = [
  ...['sheet', 'dialog', 'modal', 'message-box'].map((kind) => `[data-kovra-layer-root="${kind}"]`),
  '[role="dialog"]',
  '.base-menu',
  '.el-popper:not([role="tooltip"])',
].join()

const isInTheWay = (surface: Element) =>
  !surface.closest(NOTICE) &&
  !surface.querySelector(NOTICE) &&
  surface.getClientRects().length > 0 &&
  getComputedStyle(surface).visibility !== 'hidden'

/** The caret stands in the editor from the start. Who clicks there or presses a key wants to write. */
let wantsToWrite = false
const noteWriting = ({ target }: Event) => (wantsToWrite ||= !!(target as Element).closest?.(WRITTEN_IN))

const isHomeAtRest = (): boolean =>
  !document.hidden &&
  !(wantsToWrite && isWriting()) &&
  ![...document.querySelectorAll(SURFACES)].some(isInTheWay)

/** Shows a notice while it is due and nothing is in its way. Its element says `data-agent-notice`. */
export function showAtRest(visible: Ref<boolean>, isDue: () => boolean): void {
  const announcement = useAnnouncementStore()
  const isAsked = ref(false)
  void announcement.getAnnouncement().then(() => (isAsked.value = true))
  useListener(document, 'pointerdown', noteWriting, { capture: true })
  useListener(document, 'keydown', noteWriting, { capture: true })
  watch(
    () => isAsked.value && !announcement.show && isDue(),
    (isWanted, _, onCleanup) => {
      visible.value = false
      if (!isWanted) return
      // Another window may have closed it in the meantime.
      const timer = setInterval(() => (visible.value = isDue() && isHomeAtRest()), CHECK_MS)
      onCleanup(() => clearInterval(timer))
    },
    { immediate: true },
  )
}
