/**
 * Covers the page without taking anything of it away: what somebody writes, where they have scrolled to and what is open
 * are there again as they were.
 *
 * Meanwhile nothing of it can be seen, read aloud, found, selected or pressed, and no key comes to it. That holds for what
 * appears later too. Only elements marked with `data-kovra-cover` are left, right below the page's root.
 */
import { holdSurfaces } from '@web/kit'

const COVER = '[data-kovra-cover]'
/** They would come to whatever has the focus, or to listeners of the whole page. */
const KEPT_FROM_PAGE = [
  'keydown',
  'keyup',
  'beforeinput',
  'copy',
  'cut',
  'paste',
  'dragover',
  'drop',
] as const

/** Answers how to take the cover away. */
export function coverPage(): () => void {
  const page = document.documentElement
  const root = document.querySelector('#app')
  const focused = document.activeElement
  const restoreSelection = rememberSelection(focused)
  stopMedia()

  const held = new Set<HTMLElement>()
  function hold() {
    for (const part of [...document.body.children, ...(root?.children ?? [])]) {
      if (!(part instanceof HTMLElement) || part === root || part.matches(COVER) || part.inert) continue
      part.inert = true
      held.add(part)
    }
  }
  const newcomers = new MutationObserver(hold)
  for (const place of [document.body, root]) if (place) newcomers.observe(place, { childList: true })
  hold()
  page.toggleAttribute('data-kovra-covered', true)
  holdSurfaces(true)
  for (const type of KEPT_FROM_PAGE) window.addEventListener(type, keepFromPage, true)

  return () => {
    newcomers.disconnect()
    for (const type of KEPT_FROM_PAGE) window.removeEventListener(type, keepFromPage, true)
    page.toggleAttribute('data-kovra-covered', false)
    for (const part of held) part.inert = false
    holdSurfaces(false)
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true })
    restoreSelection()
  }
}

function keepFromPage(event: Event) {
  const isKey = event instanceof KeyboardEvent
  if (event.target instanceof Element && event.target.closest(COVER)) return
  event.stopImmediatePropagation()
  // The client's own menu goes on with keys that the page leaves alone.
  if (!isKey) return event.preventDefault()
  // Else they would scroll the page that nobody sees.
  document.querySelector<HTMLElement>(`${COVER} input, ${COVER}`)?.focus()
}

/** A field keeps its own. */
function rememberSelection(focused: Element | null): () => void {
  const selection = document.getSelection()
  if (!selection?.anchorNode || !selection.focusNode || focused?.matches('input, textarea')) return () => {}
  const { anchorNode, anchorOffset, focusNode, focusOffset } = selection
  selection.removeAllRanges()
  return () => {
    if (anchorNode.isConnected && focusNode.isConnected)
      selection.setBaseAndExtent(anchorNode, anchorOffset, focusNode, focusOffset)
  }
}

function stopMedia() {
  for (const media of document.querySelectorAll<HTMLMediaElement>('audio, video')) media.pause()
  if (document.fullscreenElement) void document.exitFullscreen()
  if (document.pictureInPictureElement) void document.exitPictureInPicture()
}
