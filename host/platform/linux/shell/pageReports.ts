/** What happens in the page of a window, and what stands in it. */
import type Gdk from 'gi://Gdk?version=3.0'
import WebKit2 from 'gi://WebKit2?version=4.1'
import type { PageContext } from '../../desktop'
import type { WindowHappening } from '../protocol'
import { inPage, onScreen } from './displayServer'
import { findPicture } from './pagePictures'
import { readInPage } from './reader'

export interface PageReports {
  happening: (happening: WindowHappening) => void
  /** The page has loaded a picture from the network. */
  pictureLoaded: (address: string) => void
}

const CRASH_REASONS = {
  [WebKit2.WebProcessTerminationReason.CRASHED]: 'crashed',
  [WebKit2.WebProcessTerminationReason.EXCEEDED_MEMORY_LIMIT]: 'out of memory',
  [WebKit2.WebProcessTerminationReason.TERMINATED_BY_API]: 'ended',
}

export function followPage(view: WebKit2.WebView, reports: PageReports): void {
  let isReady = false
  view.connect('load-changed', (_view, stage) => {
    if (stage === WebKit2.LoadEvent.STARTED) reports.happening({ name: 'page-started' })
    if (stage !== WebKit2.LoadEvent.FINISHED) return
    reports.happening({ name: 'page-loaded', event: { address: view.get_uri() } })
    if (!isReady) reports.happening({ name: 'ready' })
    isReady = true
  })
  view.connect('load-failed', (_view, _stage, address, error) => {
    reports.happening({ name: 'page-failed', event: { address, reason: error.message } })
    return false
  })
  view.connect('web-process-terminated', (_view, reason) => {
    reports.happening({ name: 'page-crashed', event: { reason: CRASH_REASONS[reason] } })
  })
  view.connect('notify::is-web-process-responsive', () =>
    reports.happening({ name: 'page-responsive', event: view.is_web_process_responsive }),
  )
  view.connect('resource-load-started', (_view, resource) => {
    resource.connect('finished', () => {
      const isPicture = resource.get_response()?.get_mime_type()?.startsWith('image/')
      if (isPicture && /^https?:/.test(resource.get_uri())) reports.pictureLoaded(resource.get_uri())
    })
  })
  view.connect('context-menu', (_view, menu, event, hit) => {
    // A page that shows a menu of its own leaves this one empty.
    if (menu.get_n_items() > 0)
      void contextAt(view, event, hit).then((context) =>
        reports.happening({ name: 'context-menu', event: context }),
      )
    return true
  })
  view.connect('close', () => reports.happening({ name: 'close-request' }))
}

/** Where a key opens the menu: below the caret, or else below what has the focus. */
const PLACE_FOR_KEY = `(() => {
  const { focusNode: node, focusOffset: at } = getSelection()
  const active = document.activeElement ?? document.body
  const isInside = active.contains(node)
  if (isInside) {
    // A caret has no place of its own, the text before it has.
    const text = document.createRange()
    text.selectNodeContents(node)
    text.setEnd(node, at)
    const before = [...text.getClientRects()].at(-1)
    if (before) return [before.right, before.bottom]
  }
  const place = !isInside ? active : node instanceof Element ? node : node.parentElement
  const { left, bottom } = place.getBoundingClientRect()
  return [left, Math.min(bottom, innerHeight)]
})()`

/** What is under the pointer. */
async function contextAt(
  view: WebKit2.WebView,
  event: Gdk.Event,
  hit: WebKit2.HitTestResult,
): Promise<PageContext> {
  const [isPointer, ...pointer] = event.get_coords()
  const place = isPointer ? null : await readInPage<[number, number]>(view, PLACE_FOR_KEY)
  const { x, y } = place
    ? onScreen({ x: place[0] * view.zoom_level, y: place[1] * view.zoom_level })
    : { x: pointer[0]!, y: pointer[1]! }
  const inside = inPage({ x: x / view.zoom_level, y: y / view.zoom_level })
  const found = hit.context_is_image() && (await findPicture(view, inside.x, inside.y).catch(() => ''))
  return {
    x: Math.round(x),
    y: Math.round(y),
    isEditable: hit.context_is_editable(),
    selectedText: hit.context_is_selection() ? await readInPage<string>(view, 'String(getSelection())') : '',
    linkAddress: hit.context_is_link() ? hit.get_link_uri() : '',
    imageAddress: hit.context_is_image() ? found || hit.get_image_uri() : '',
  }
}

/** The text of the first element that matches, or null. */
export const readText = (view: WebKit2.WebView, selector: string) =>
  readInPage<string | null>(view, `document.querySelector(${JSON.stringify(selector)})?.textContent ?? null`)

/**
 * Lets an editor with a history of its own undo or redo, and answers whether one did. The web view tells an editor of
 * these commands only while it remembers a step itself, and it knows nothing of the editor's.
 */
export const offerHistoryStep = (view: WebKit2.WebView, inputType: 'historyUndo' | 'historyRedo') =>
  readInPage<boolean>(
    view,
    `!(document.activeElement ?? document).dispatchEvent(
      new InputEvent('beforeinput', { inputType: '${inputType}', bubbles: true, cancelable: true }))`,
  )
