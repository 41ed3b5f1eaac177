/** Every word that is typed is typed once, and ends with a dot: "word1." is no part of "word12." */
export const wordOf = (number: number): string => `word${number}.`

/** The words in a text, and the names of the memos that were there before the day began. */
export const wordsIn = (text: string): string[] => [...new Set(text.match(/(word|memo)\d+\./g))]
