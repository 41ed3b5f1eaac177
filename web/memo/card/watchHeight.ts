/**
 * `v-height="onHeight"` tells a card how high its text is, without a layout of its own: one observer hears of all
 * texts at once, right after the browser has laid them out and before it paints.
 */
import type { ObjectDirective } from 'vue'

type OnHeight = (height: number) => void

const listeners = new WeakMap<Element, OnHeight>()

const observer =
  typeof ResizeObserver === 'undefined'
    ? undefined
    : new ResizeObserver((entries) => {
        for (const { target, contentRect } of entries) listeners.get(target)?.(contentRect.height)
      })

export const vHeight: ObjectDirective<HTMLElement, OnHeight> = {
  mounted(element, { value }) {
    listeners.set(element, value)
    observer?.observe(element)
  },
  unmounted: (element) => observer?.unobserve(element),
}
