/** Where the user can write. */
export const WRITTEN_IN = 'input, textarea, [contenteditable]:not([contenteditable="false"])'

/** Whether keys go to a text. */
export const isWriting = (): boolean => !!document.activeElement?.closest(WRITTEN_IN)
