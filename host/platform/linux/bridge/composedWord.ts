/** A click comes this soon after the end of the word that it breaks off, also on a busy machine. */
const SAME_CLICK_MS = 300

/**
 * GNOME's input methods give up the word that they are putting together when somebody clicks. Whoever then clicks the
 * button that sends a memo would send it without its last word, so the word stays, as it does in browsers.
 */
export function keepComposedWord(): void {
  /** What is being put together. */
  let word = ''
  /** What the input method has just dropped: for a click, if one follows at once. */
  let givenUp = ''
  /** What was written in its place. */
  let kept = ''

  const listen = <Name extends keyof WindowEventMap>(
    name: Name,
    hear: (event: WindowEventMap[Name]) => void,
  ) => window.addEventListener(name, hear, true)

  listen('compositionupdate', ({ data }) => {
    word = data
    kept = ''
  })
  listen('compositionend', ({ data }) => {
    if (data) givenUp = ''
    else if (word) {
      givenUp = word
      setTimeout(() => (givenUp = ''), SAME_CLICK_MS)
    }
    word = ''
  })
  // Whoever drops the word by a key doesn't want it back.
  listen('keyup', ({ key }) => {
    if (key === 'Escape' || key === 'Backspace') givenUp = ''
  })
  listen('pointerdown', () => {
    // The caret is still where the word was.
    if (givenUp) document.execCommand('insertText', false, givenUp)
    kept = givenUp
    givenUp = ''
  })
  listen('beforeinput', (event) => {
    // Some, as the Korean one, hand the word over after all, a moment later.
    if (kept && event.inputType === 'insertFromComposition' && event.data === kept) event.preventDefault()
  })
}
