/** `v-agent-message-entry="isNew"`: a new block of a message grows open and fades in, once. */
import type { Directive } from 'vue'
import { animate, prefersReducedMotion } from '@web/services'

const TIMING = { duration: 360, easing: 'cubic-bezier(0.16, 1, 0.3, 1)' }

/** While an element grows it carries its final height, so that the scrolling can allow for what is to come. */
export const GROWING = '[data-agent-entry-height]'

export function outerHeightOf(element: Element): number {
  const { marginTop, marginBottom } = getComputedStyle(element)
  return (
    element.getBoundingClientRect().height + (parseFloat(marginTop) || 0) + (parseFloat(marginBottom) || 0)
  )
}

export const vAgentMessageEntry: Directive<HTMLElement, boolean | undefined> = {
  mounted(element, { value: isEnabled }) {
    if (!isEnabled || document.hidden || prefersReducedMotion() || !element.animate) return
    const { height } = element.getBoundingClientRect()
    if (height === 0) return void animate(element, { opacity: [0, 1] }, TIMING)
    const { marginTop, marginBottom } = getComputedStyle(element)
    element.dataset.agentEntryHeight = String(outerHeightOf(element))
    void animate(
      element,
      [
        { height: '0px', marginTop: '0px', marginBottom: '0px', opacity: 0, overflow: 'hidden' },
        { height: `${height}px`, marginTop, marginBottom, opacity: 1, overflow: 'hidden' },
      ],
      TIMING,
    ).then(() => delete element.dataset.agentEntryHeight)
  },
}
