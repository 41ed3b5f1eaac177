/**
 * Slows the steps of an answer down to a pace that a reader can follow. Avatar and narration each show a snapshot
 * for a least time; of the changes that come meanwhile one waits, and the others are never seen.
 */
import { shallowRef, watch } from 'vue'
import { activityTransitionOf, avatarStateOf, currentActivityOf } from '../avatar/activities'
import type { AgentMessage } from '../messages/message'

/** Its `text` only says whether the agent is writing: "1", or empty. */
export type ProcessSnapshot = Pick<AgentMessage, 'id' | 'responseId' | 'status' | 'text' | 'activities'>

const MINIMUM_DWELL_MS = 800
/** Between two tools the avatar would flash: a pause shows only when it lasts. */
const GAP_HOLD_MS = 1200
const TEXT_START_MS = 300
const THINKING_AFTER_WORK_MS = 4000
const NARRATION_DWELL_MS = { high: 5000, low: 10_000 }

const snapshotOf = ({
  id,
  responseId,
  status,
  text,
  interimText,
  activities,
}: ProcessSnapshot & Pick<AgentMessage, 'interimText'>): ProcessSnapshot => ({
  id,
  responseId,
  status,
  // What it said before an earlier step is written.
  text: /\S/.test(text.slice(interimText.length)) ? '1' : '',
  activities: activities.map((activity) => ({ ...activity })),
})

function signatureOf(state: ProcessSnapshot | null): string {
  const current = state && currentActivityOf(state.activities)
  return state ? [state.id, state.status, current?.id, current?.status, state.text].join('|') : ''
}

function isImportant({ text, activities }: ProcessSnapshot): boolean {
  const last = activities.at(-1)
  const hasFound = last?.kind === 'tool' && last.status === 'completed' && last.resultCount > 0
  return Boolean(text || hasFound || activityTransitionOf(activities))
}

function isGap({ text, activities }: ProcessSnapshot): boolean {
  const current = currentActivityOf(activities)
  return !text && current !== null && current.status !== 'in_progress'
}

const isWriting = ({ text, activities }: ProcessSnapshot): boolean =>
  text !== '' && currentActivityOf(activities)?.status !== 'in_progress'

function createChannel() {
  const shown = shallowRef<ProcessSnapshot | null>(null)
  let shownAt = 0
  let waiting: ProcessSnapshot | null = null
  let timer: ReturnType<typeof setTimeout> | undefined

  function dropWaiting(): void {
    clearTimeout(timer)
    waiting = null
  }

  function show(next: ProcessSnapshot | null): void {
    dropWaiting()
    if (signatureOf(next) !== signatureOf(shown.value)) shownAt = Date.now()
    shown.value = next
  }

  /** Shows a state once the one before it has had its time, and no sooner than `hold` from now. */
  function showAfter(next: ProcessSnapshot, dwell: number, hold = 0): void {
    const delay = Math.max(shownAt + dwell - Date.now(), hold)
    if (delay <= 0) return show(next)
    dropWaiting()
    waiting = next
    timer = setTimeout(() => show(next), delay)
  }

  return { shown, show, showAfter, dropWaiting, waiting: () => waiting }
}

export function useProcessDisplay(source: () => AgentMessage | null | undefined) {
  const avatar = createChannel()
  const narration = createChannel()

  function narrate(next: ProcessSnapshot | null): void {
    const now = narration.shown.value
    if (!now || next?.status !== 'in_progress' || signatureOf(next) === signatureOf(now))
      return narration.show(next)
    const waiting = narration.waiting()
    if (waiting && isImportant(waiting) && !isImportant(next)) return
    // Nobody is told for seconds that the agent writes while it does something else.
    const dwell =
      isWriting(next) !== isWriting(now)
        ? TEXT_START_MS
        : NARRATION_DWELL_MS[isImportant(next) ? 'high' : 'low']
    narration.showAfter(next, dwell)
  }

  function display(next: ProcessSnapshot | null): void {
    const now = avatar.shown.value
    if (!now || !next || signatureOf(next) === signatureOf(now)) return avatar.show(next)
    if (next.status !== 'in_progress')
      return avatar.showAfter(next, next.status === 'completed' ? MINIMUM_DWELL_MS : 0)
    if (isGap(next)) return avatar.showAfter(next, MINIMUM_DWELL_MS, GAP_HOLD_MS)
    if (next.text && !now.text) return avatar.showAfter(next, TEXT_START_MS)
    const stopsWorking =
      avatarStateOf(next) === 'thinking' && ['searching', 'operating'].includes(avatarStateOf(now))
    avatar.showAfter(next, stopsWorking ? THINKING_AFTER_WORK_MS : MINIMUM_DWELL_MS)
  }

  const snapshot = () => {
    const message = source()
    return message ? snapshotOf(message) : null
  }
  // By its JSON, so that a further piece of text is no change.
  const stop = watch(
    () => JSON.stringify(snapshot()),
    () => {
      narrate(snapshot())
      display(snapshot())
    },
    { immediate: true },
  )

  return {
    displayed: avatar.shown,
    label: narration.shown,
    destroy(): void {
      stop()
      avatar.dropWaiting()
      narration.dropWaiting()
    },
  }
}
