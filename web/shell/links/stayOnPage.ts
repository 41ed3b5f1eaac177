/** What a link could do past those who hear its clicks: a middle click, or dropping it, would lead the page away. */
import { isMemoUrl } from '@common/pages/memoAddress'
import { host } from '@web/services'
import { WRITTEN_IN } from '@web/services/page/writing'

export function stayOnPage(): void {
  document.addEventListener('auxclick', makeClick)
  document.addEventListener('dragover', refuseDrop)
}

/** Unless the link leads outside: that opens in the user's browser by itself. */
function makeClick(event: MouseEvent): void {
  const link = event.target instanceof Element && event.target.closest('a')
  if (!link || event.button !== 1 || event.defaultPrevented || opensByItself(link)) return
  event.preventDefault()
  const { clientX, clientY } = event
  link.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, clientX, clientY }))
}

function opensByItself(link: HTMLAnchorElement): boolean {
  const written = link.getAttribute('href') ?? ''
  // No text of others holds such an address: it is one of our own routes.
  if (written.startsWith('#')) return host.kind !== 'desktop'
  return /^https?:$/.test(link.protocol) && link.origin !== location.origin && !isMemoUrl(written)
}

/** Where nobody takes what is dropped, the page would open it. */
function refuseDrop(event: DragEvent): void {
  const isWrittenIn = event.target instanceof Element && event.target.closest(WRITTEN_IN)
  if (event.defaultPrevented || isWrittenIn || !event.dataTransfer) return
  event.preventDefault()
  event.dataTransfer.dropEffect = 'none'
}
