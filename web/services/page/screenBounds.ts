import type { Anchor } from '@common/host/windowMessages'
import { host } from '../pageServices'

/**
 * Where an element stands on the screen, so that a window of the client can open in its place. Pages and screens count in
 * other pixels once the user has zoomed in or chosen larger text, and only the host knows where its windows are then.
 */
export async function boundsOnScreen(element: Element): Promise<Required<Anchor> | undefined> {
  const { left, top, width, height } = element.getBoundingClientRect()
  const page = { width: window.innerWidth, height: window.innerHeight }
  const shown = await host.request('get-window-bounds')
  if (!shown) return undefined
  const zoom = shown.width / page.width
  const frameHeight = Math.max(0, shown.height - page.height * zoom)
  return {
    x: Math.round(shown.x + left * zoom),
    y: Math.round(shown.y + frameHeight + top * zoom),
    width: Math.round(width * zoom),
    height: Math.round(height * zoom),
  }
}
