/**
 * Keeps out of a field what its text never holds, pasted signs too: `@input.capture="cleanInput($event, isSign)"`
 * hears an input before the field does. Signs of double width, which Chinese input methods write, become plain.
 */
export function cleanInput(event: Event, isWanted: RegExp, maxLength = Infinity): void {
  if ((event as InputEvent).isComposing) return
  const input = event.target as HTMLInputElement
  const clean = (input.value.normalize('NFKC').match(isWanted) ?? []).join('').slice(0, maxLength)
  if (clean !== input.value) input.value = clean
}
