/** Markdown as a text: what a list shows of it, or what is sent where nobody renders it. */
const SYNTAX = [
  /^#{1,6} /m,
  /\*\*[^*]+\*\*/,
  /\*[^*\n]+\*/,
  /`[^`]+`/,
  /```/,
  /^[^\S\n\r\u2028\u2029]*[-*+] /m,
  /^[^\S\n\r\u2028\u2029]*\d+\. /m,
  /^> /m,
  /\[[^[\]]*\]\([^)]+\)/,
]

export const hasMarkdownSyntax = (text: string): boolean => SYNTAX.some((syntax) => syntax.test(text))

export const escapeMarkdown = (text: string): string => text.replace(/[\\`*_{}[\]()#+\-.!]/g, '\\$&')

const CLEANERS = {
  removeCode: (text: string) => text.replace(/```[^]*?```/g, '').replace(/`([^`]+)`/g, '$1'),
  removeImages: (text: string) => text.replace(/!\[[^\]]*\]\([^)]*\)/g, ''),
  removeLinks: (text: string) => text.replace(/(?<!!)\[([^[\]]*)\]\([^)]*\)/g, '$1'),
  removeHeaders: (text: string) => text.replace(/^#{1,6} +/gm, ''),
  removeBold: (text: string) => text.replace(/\*\*([^*]+)\*\*/g, '$1'),
  removeItalic: (text: string) => text.replace(/(?<!\*)\*([^*\n]+)\*(?!\*)/g, '$1'),
}

/** Takes out the marks that are named: `cleanMarkdown(text, { removeLinks: true })`. */
export const cleanMarkdown = (text: string, flags: Partial<Record<keyof typeof CLEANERS, boolean>>): string =>
  Object.entries(CLEANERS)
    .reduce((rest, [name, clean]) => (flags[name as keyof typeof CLEANERS] ? clean(rest) : rest), text)
    .trim()
