export const canScroll = (element: Element): boolean =>
  element.scrollHeight - element.clientHeight > 1 &&
  /auto|scroll/.test(getComputedStyle(element).overflowY) &&
  !element.closest('[inert]')

/** What scrolls around a place, the place itself included, from the inside to the outside. */
export function scrollersAround(place: Element | null | undefined): Element[] {
  const around: Element[] = []
  for (let element = place; element; element = element.parentElement)
    if (canScroll(element)) around.push(element)
  return around
}
