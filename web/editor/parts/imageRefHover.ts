/** Shows the picture that a figure reference leads to while the pointer rests on it. */
export function imageRefHover(addressOf: (seq: number) => string | undefined) {
  // Loaded for the first reference that is pointed at: the quick-note window seldom sees one.
  const load = () => import('@web/content')
  let isShown = false
  return {
    onHover(element: HTMLElement, seq: number) {
      isShown = true
      void load().then(({ showImageRefPreview }) => showImageRefPreview(element, addressOf(seq)))
    },
    onHoverEnd() {
      if (!isShown) return
      isShown = false
      void load().then(({ hideImageRefPreview }) => hideImageRefPreview())
    },
  }
}
