/**
 * Whether a key press belongs to an input method that is still putting a word together. Enter then takes
 * the word and Escape drops it: neither may reach a button or a surface. WebKit reports the Enter that
 * ends the word after the composition, known only by the old key code.
 */
export const isComposing = (event: KeyboardEvent) => event.isComposing || event.keyCode === 229
