/**
 * Whether a key press belongs to an input method that is still putting a word together. Enter then takes
 * the word and Escape drops it: neither may reach a button or a surface. WebKit reports the Enter that
 * ends the word after the composition, known only by the old key code.
 */
export const isComposing = (event: KeyboardEvent) => event.isComposing || event.keyCode === 229

declare global {
  interface FocusOptions {
    focusVisible?: boolean
  }
}

/**
 * Moves the focus for a key press. Once something was clicked, WebKit draws no ring around what a script focuses, and
 * nobody would see what Enter is going to press.
 */
export const focusVisibly = (element: HTMLElement | SVGElement | null | undefined, options?: FocusOptions) =>
  element?.focus({ ...options, focusVisible: true })
