import { nextTick } from 'vue'

/** Lets the focus of a card that is about to go pass to the one that takes its place, so that the next key finds it. */
export function handFocusOn(card: Element): void {
  if (!card.contains(document.activeElement)) return
  const buttons = [...(card.closest('.scrolls')?.querySelectorAll<HTMLElement>('.memo-more') ?? [])]
  const place = buttons.findIndex((button) => card.contains(button))
  const next = buttons[place + 1] ?? buttons[place - 1]
  void nextTick(() => {
    if (document.activeElement === document.body) next?.focus({ preventScroll: true })
  })
}
