import { onScopeDispose, watch } from 'vue'
import { environment, type TimerHandle } from '@web/services'
import { isAiEnabled } from '@web/shell/ai'
import { useAgentChatStore } from '../store/agentChatStore'

const INBOX_POLL_MS = 600_000
/** The service needs a moment for what a task says. */
const AFTER_DUE_MS = 1000
const FIRST_RETRY_MS = 2000
const LONGEST_ANSWER_WAIT_MS = 5000
/** Timers stand still while a device sleeps, so a longer wait looks at the clock now and then. */
const LONGEST_TIMER_MS = 60_000

/**
 * Keeps dots and banner current. The lists are asked for every ten minutes while the window is in sight, and right when
 * news is due: at the time of a reminder, and again and again while an answer is being written that no view follows.
 *
 * Answers a function that refreshes them now.
 */
export function useInboxRefresh({ leastGapMs = 0, worksWhileHidden = false } = {}): () => Promise<void> {
  const chat = useAgentChatStore()
  const { clock } = environment
  let startedAt = -Infinity
  let retries = 0
  let timer: TimerHandle
  let isOver = false

  /** What is due and has not come yet is asked about at growing intervals: the two clocks may differ. */
  function waitMs(): number {
    const untilDue = chat.nextReminderAt - clock.now()
    const isLate = chat.nextReminderAt > 0 && untilDue <= 0
    if (!isLate && !chat.isAnsweredElsewhere) {
      retries = 0
      return untilDue > 0 ? Math.min(untilDue + AFTER_DUE_MS, INBOX_POLL_MS) : INBOX_POLL_MS
    }
    const longest = chat.isAnsweredElsewhere ? LONGEST_ANSWER_WAIT_MS : INBOX_POLL_MS
    return Math.min(FIRST_RETRY_MS * 2 ** retries++, longest)
  }

  function plan(): void {
    waitUntil(clock.now() + waitMs())
  }

  function waitUntil(time: number): void {
    const left = time - clock.now()
    clock.clearTimeout(timer)
    // More than there can be left means that the clock was set back.
    if (left <= 0 || left > INBOX_POLL_MS) void onTime()
    else timer = clock.setTimeout(() => waitUntil(time), Math.min(left, LONGEST_TIMER_MS))
  }

  async function onTime(): Promise<void> {
    const isNewsDue =
      chat.isAnsweredElsewhere || (chat.nextReminderAt > 0 && chat.nextReminderAt <= clock.now())
    if (isAiEnabled() && (environment.window.isVisible() || (worksWhileHidden && isNewsDue)))
      await chat.refreshSessions({ silent: true })
    if (!isOver) plan()
  }

  async function refreshInbox(): Promise<void> {
    const now = clock.now()
    if (!isAiEnabled() || !environment.window.isVisible() || now - startedAt < leastGapMs) return
    startedAt = now
    await chat.refreshSessions({ silent: true })
  }

  watch(() => [chat.nextReminderAt, chat.isAnsweredElsewhere], plan, { immediate: true })
  onScopeDispose(environment.window.listen('visible', () => void refreshInbox()))
  onScopeDispose(() => {
    isOver = true
    clock.clearTimeout(timer)
  })
  return refreshInbox
}
