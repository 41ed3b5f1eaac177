/** Where a view may go. An outside address never loads in a view that has a bridge. */
import WebKit2 from 'gi://WebKit2?version=4.1'
import { isOwnPage } from './pages'

/** Frames without an address of their own, which a page fills itself. */
const EMPTY_FRAMES = ['about:blank', 'about:srcdoc']

/**
 * What a link or a form does by itself, on a middle click for instance. Our pages follow their links by script, and
 * anybody may have written this one.
 */
const FOLLOWED = [
  WebKit2.NavigationType.LINK_CLICKED,
  WebKit2.NavigationType.FORM_SUBMITTED,
  WebKit2.NavigationType.FORM_RESUBMITTED,
]

export function keepToOwnPages(
  view: WebKit2.WebView,
  { onLeave, onLink }: { onLeave: () => void; onLink: (address: string) => void },
): void {
  view.connect('decide-policy', (_view, decision, type) => {
    if (type === WebKit2.PolicyDecisionType.RESPONSE) return false
    const action = (decision as WebKit2.NavigationPolicyDecision).get_navigation_action()
    const address = action.get_request().get_uri()
    const isNewWindow = type === WebKit2.PolicyDecisionType.NEW_WINDOW_ACTION
    if (!isNewWindow && isOwnPage(address)) {
      if (FOLLOWED.includes(action.get_navigation_type())) {
        decision.ignore()
        return true
      }
      // Before the decision is known to the page's process: what changes now still meets the new page.
      onLeave()
      return false
    }
    if (!isNewWindow && EMPTY_FRAMES.includes(address)) return false
    // What a page has made itself is there to be saved, never to be shown as a page.
    if (/^(blob|data):/.test(address)) {
      decision.download()
      return true
    }
    decision.ignore()
    // Only what the user clicked: a script or a frame must not open programs.
    if (action.is_user_gesture()) onLink(address)
    return true
  })
  view.connect('create', (_view, action) => {
    if (action.is_user_gesture()) onLink(action.get_request().get_uri())
    // No window of its own: it would have no role.
    return null as unknown as WebKit2.WebView
  })
  view.connect('permission-request', (_view, request) => {
    const isWanted =
      request instanceof WebKit2.UserMediaPermissionRequest ||
      request instanceof WebKit2.ClipboardPermissionRequest
    if (isWanted) request.allow()
    else request.deny()
    return true
  })
}

/** A view for outside pages, the sign-in of another service for instance: the web, and nothing local. */
export function keepToWeb(view: WebKit2.WebView): void {
  view.connect('decide-policy', (_view, decision, type) => {
    if (type === WebKit2.PolicyDecisionType.RESPONSE) return false
    const action = (decision as WebKit2.NavigationPolicyDecision).get_navigation_action()
    if (/^(https?|about):/.test(action.get_request().get_uri())) return false
    decision.ignore()
    return true
  })
}
