/** What a context menu in an answer refers to: the words that are selected, or the block under the pointer. */
import type { Box } from '@web/kit'
import type { AgentMessage } from '../messages/message'
import { getAgentMessageSegments } from '../messages/segments'
import { plainAnswerText } from '../text/agentMarkdown'
import type { AgentQuote } from '../store/quotes'

export interface MessageTarget {
  message: AgentMessage
  text: string
  omission: AgentQuote['omission']
  selectionOnly: boolean
  anchor: Box
}

const BLOCK = '[data-agent-segment-index]'
/** How far inside a message its menu opens when a key asked for it. */
const KEYBOARD_INSET_PX = 24

const blockAround = (node: Node) =>
  (node instanceof Element ? node : node.parentElement)?.closest<HTMLElement>(BLOCK)

function omissionOf(selected: Range, element: Element): AgentQuote['omission'] {
  const block = blockAround(selected.startContainer)
  const scope = block?.contains(selected.endContainer) ? block : element.querySelector('.agent-message-body')!
  const [before, after] = [document.createRange(), document.createRange()]
  before.selectNodeContents(scope)
  before.setEnd(selected.startContainer, selected.startOffset)
  after.selectNodeContents(scope)
  after.setStart(selected.endContainer, selected.endOffset)
  return { leading: /\S/.test(before.toString()), trailing: /\S/.test(after.toString()) }
}

function anchorOf({ clientX, clientY }: MouseEvent, element: Element): Box {
  if (clientX || clientY) return { left: clientX, top: clientY, width: 0, height: 0 }
  const { left, top, width, height } = element.getBoundingClientRect()
  return {
    left: left + Math.min(KEYBOARD_INSET_PX, width),
    top: top + Math.min(KEYBOARD_INSET_PX, height),
    width: 0,
    height: 0,
  }
}

/** Null where there is nothing to act on, or where the selection reaches beyond the answer. */
export function messageTargetOf(
  event: MouseEvent,
  element: Element,
  message: AgentMessage,
): MessageTarget | null {
  const anchor = anchorOf(event, element)
  const selection = getSelection()
  if (selection && !selection.isCollapsed) {
    const selected = selection.getRangeAt(0)
    const text = selection.toString().trim()
    if (!text || !element.contains(selected.commonAncestorContainer)) return null
    return { message, anchor, text, selectionOnly: true, omission: omissionOf(selected, element) }
  }
  const index = Number(blockAround(event.target as Node)?.dataset.agentSegmentIndex ?? -1)
  const text = plainAnswerText(getAgentMessageSegments(message).at(index) ?? '')
  return text
    ? { message, anchor, text, selectionOnly: false, omission: { leading: false, trailing: false } }
    : null
}
