/** Every word that is typed is typed once, and ends with a dot: "word1." is no part of "word12." */
export const wordOf = (number: number): string => `word${number}.`

/** The words in a text, and the names of the memos that were there before the day began. */
export const wordsIn = (text: string): string[] => [...new Set(text.match(/(word|memo|picture)\d+\./g))]

/** All else that texts of a day hold: what the first memos begin with, tags, links, and the head of a conflict copy. */
const KNOWN =
  /tea and roses|watered before the rain|#(garden|kitchen|travel)2?(?!\w)|(关联自：)?https:\S+memo_id=\w+|⚠️ 此笔记为同步冲突产生的副本\s*————/g

/** What a text has besides, which nobody wrote. */
export const strangeIn = (text: string): string =>
  text
    .replace(KNOWN, '')
    .replace(/(word|memo)\d+\./g, '')
    .trim()

/** A picture counts as a word, and is known by the size of its file. */
export const pictureOf = (number: number): string => `picture${number}.`

/** A file without pictures in it is smaller. */
export const LEAST_PICTURE_BYTES = 40

export const picturesIn = (files: readonly { size?: number }[] = []): string[] =>
  files.flatMap(({ size = 0 }) => (size < LEAST_PICTURE_BYTES ? [] : pictureOf(size - LEAST_PICTURE_BYTES)))
