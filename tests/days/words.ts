/** Every word that is typed is typed once, and ends with a dot: "word1." is no part of "word12." */
export const wordOf = (number: number): string => `word${number}.`

/** The words in a text, and the names of the memos that were there before the day began. */
export const wordsIn = (text: string): string[] => [...new Set(text.match(/(word|memo|picture)\d+\./g))]

/** A picture counts as a word, and is known by the size of its file. */
export const pictureOf = (number: number): string => `picture${number}.`

/** A file without pictures in it is smaller. */
export const LEAST_PICTURE_BYTES = 40

export const picturesIn = (files: readonly { size?: number }[] = []): string[] =>
  files.flatMap(({ size = 0 }) => (size < LEAST_PICTURE_BYTES ? [] : pictureOf(size - LEAST_PICTURE_BYTES)))
