import { isMemoUrl } from '@common/pages/memoAddress'
import { host } from '@web/services'

/**
 * A middle click on a link would lead past whoever hears its clicks, and away from the page. So it is made a click,
 * unless the link leads outside: that opens a tab of the user's browser by itself.
 */
export function followMiddleClicks(): void {
  document.addEventListener('auxclick', (event) => {
    const link = event.target instanceof Element && event.target.closest('a')
    if (!link || event.button !== 1 || event.defaultPrevented || opensByItself(link)) return
    event.preventDefault()
    const { clientX, clientY } = event
    link.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, clientX, clientY }))
  })
}

function opensByItself(link: HTMLAnchorElement): boolean {
  const written = link.getAttribute('href') ?? ''
  // No text of others holds such an address: it is one of our own routes.
  if (written.startsWith('#')) return host.kind !== 'desktop'
  return /^https?:$/.test(link.protocol) && link.origin !== location.origin && !isMemoUrl(written)
}
