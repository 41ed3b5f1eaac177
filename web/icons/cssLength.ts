/** A length as components take it: a number, or a text of digits, means pixels; nothing sets nothing. */
export const cssLength = (length: number | string | undefined) =>
  /^\d+(\.\d+)?$/.test(String(length)) ? `${length}px` : String(length ?? '') || undefined
