/** Where an element stands on the screen, so that a window of the client can open in its place. */
export function boundsOnScreen(element: Element): { x: number; y: number; width: number; height: number } {
  const { left, top, width, height } = element.getBoundingClientRect()
  const frameHeight = Math.max(0, window.outerHeight - window.innerHeight)
  return {
    x: Math.round(window.screenX + left),
    y: Math.round(window.screenY + frameHeight + top),
    width: Math.round(width),
    height: Math.round(height),
  }
}
