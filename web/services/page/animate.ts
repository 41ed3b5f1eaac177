/**
 * Begins an animation, and answers when it has ended. Call this in place of `element.animate()`: the client's web view
 * keeps what that began for as long as the page, with the element and all that is in it, unless somebody takes both its
 * effect and its timeline away.
 */
export async function animate(
  element: Element,
  keyframes: Keyframe[] | PropertyIndexedKeyframes,
  timing: KeyframeAnimationOptions,
): Promise<void> {
  const animation = element.animate(keyframes, timing)
  // One that was cancelled has ended, too.
  await animation.finished.catch(() => {})
  // Some browsers have a timeline that can't be set. They would throw at `=`.
  for (const held of ['effect', 'timeline']) Reflect.set(animation, held, null)
}
