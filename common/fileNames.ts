/** File systems take 255 bytes, and a character has up to four. */
const MOST_BYTES = 200
const LONGEST_EXTENSION = 12

const bytesOf = (text: string) => new TextEncoder().encode(text).length

/** A name that stands for one file or folder on every system, whatever text it was made of. */
export function safeFileName(text: string): string {
  const name = text
    .replace(/[\\/:*?"<>|\p{Cc}]/gu, '_')
    // Dots at the start hide a file or lead upwards; Windows drops those at the end, and keeps some names for devices.
    .replace(/^[.\s]+|(?<![.\s])[.\s]+$/g, '_')
    .replace(/^(?=(con|prn|aux|nul|com\d|lpt\d)(\.|$))/i, '_')
  if (bytesOf(name) <= MOST_BYTES) return name || '_'

  const extension = new RegExp(`\\.\\w{1,${LONGEST_EXTENSION}}$`).exec(name)?.[0] ?? ''
  const characters = [...name].slice(0, MOST_BYTES)
  while (bytesOf(characters.join('') + extension) > MOST_BYTES) characters.pop()
  return characters.join('') + extension
}
