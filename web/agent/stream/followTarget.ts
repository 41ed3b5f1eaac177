import { clamp } from '@common/numbers'
import { GROWING, outerHeightOf } from './messageEntry'
import { bottomOf } from './scrollFollower'

/** With less room than this for the answer, holding the question in view would leave nothing to read. */
const MIN_HOLD_READABLE = 120
const DEFAULT_LINE_PX = 44

const growthIn = (element: Element) =>
  [...element.querySelectorAll<HTMLElement>(GROWING)].reduce(
    (sum, growing) => sum + Math.max(0, Number(growing.dataset.agentEntryHeight) - outerHeightOf(growing)),
    0,
  )

function lastLineOf(question: Element | null): number {
  const text = question?.querySelector('.agent-message-text')
  if (!text) return DEFAULT_LINE_PX
  const { lineHeight, paddingTop, paddingBottom } = getComputedStyle(text)
  return parseFloat(lineHeight) + parseFloat(paddingTop) + parseFloat(paddingBottom) || DEFAULT_LINE_PX
}

/**
 * Where the stream belongs while an answer comes: at its end, as long as the answer fits. A longer one is read
 * from its beginning, with the last line of the question above it.
 */
export function followAnchorTop(stream: HTMLElement): number {
  const bottom = bottomOf(stream)
  const content = stream.firstElementChild!
  const turn = content.querySelector(':scope > .is-live')
  const answer = turn?.querySelector('.is-assistant, [data-avatar-state]')
  if (!turn || !answer) return bottom
  const question = turn.querySelector('.is-user')
  const answerTop = question
    ? question.getBoundingClientRect().bottom + growthIn(question)
    : answer.getBoundingClientRect().top
  const answerHeight = turn.getBoundingClientRect().bottom + growthIn(turn) - answerTop
  const band = parseFloat(getComputedStyle(content).paddingTop) + lastLineOf(question)
  const room = stream.clientHeight - band
  if (answerHeight <= room || room < MIN_HOLD_READABLE) return bottom
  const origin = stream.getBoundingClientRect().top - stream.scrollTop
  return clamp(Math.round(answerTop - origin - band), 0, bottom)
}
