import { environment, openLink, useListener } from '@web/services'

/** Opens the links of texts outside the client: the page itself must never go anywhere. */
export function useLinkClicks(): void {
  function onClick(event: MouseEvent) {
    const link = event.target instanceof Element && event.target.closest('a')
    // Whoever knows what the link means has already followed it.
    if (!link || event.defaultPrevented || link.hasAttribute('download')) return
    const address = link.dataset.href ?? link.getAttribute('href') ?? ''
    if (address.startsWith('#')) return
    // A link inside a drawing can have its address elsewhere.
    event.preventDefault()
    if (!address) return
    const isRelative = address.startsWith('/') && !address.startsWith('//')
    openLink(isRelative ? (environment.configuration.webAddress ?? '') + address : address)
  }
  useListener(document, 'click', onClick)
}
