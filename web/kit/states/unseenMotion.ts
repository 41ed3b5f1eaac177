/**
 * Endless animations stand still where nobody sees them, far down in a list for instance. A single one that runs there
 * has the web view draw the whole page sixty times a second, for as long as it is open.
 */
export function restUnseenMotion(): void {
  let observer: IntersectionObserver | undefined

  document.addEventListener('animationstart', ({ target }) => {
    if (!(target instanceof Element) || !endlessAnimations(target).length) return
    observer ??= new IntersectionObserver((changes) => changes.forEach(follow))
    // Observed anew, an element tells where it is also if it was observed before.
    observer.unobserve(target)
    observer.observe(target)
  })

  function follow({ target, isIntersecting }: IntersectionObserverEntry) {
    const animations = endlessAnimations(target)
    if (!animations.length) observer!.unobserve(target)
    for (const animation of animations) {
      if (isIntersecting) animation.play()
      else animation.pause()
    }
  }
}

/** Those of its `::before` and `::after` too. */
const endlessAnimations = (element: Element) =>
  element.getAnimations({ subtree: true }).filter(({ effect }) => {
    const isOwn = effect instanceof KeyframeEffect && effect.target === element
    return isOwn && effect.getTiming().iterations === Infinity
  })
