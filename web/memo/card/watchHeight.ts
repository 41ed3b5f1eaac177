/**
 * Tells each card how high its text is, without a layout of its own: one observer hears of all texts at once,
 * right after the browser has laid them out and before it paints.
 */
type OnHeight = (height: number) => void

const listeners = new WeakMap<Element, OnHeight>()

const observer =
  typeof ResizeObserver === 'undefined'
    ? undefined
    : new ResizeObserver((entries) => {
        for (const { target, contentRect } of entries) listeners.get(target)?.(contentRect.height)
      })

/** Answers a function that ends the watching. */
export function watchHeight(element: Element, onHeight: OnHeight): () => void {
  listeners.set(element, onHeight)
  observer?.observe(element)
  return () => observer?.unobserve(element)
}
