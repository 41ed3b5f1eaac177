/** Reads the notes of the Notes application, for an import. Nothing of a note is logged. */
import { messageOf } from '@common/errors'
import type { AppleNote, AppleNotesAnswer } from '@common/host/macMessages'
import { EnhancedLogger } from '../log/logging'
import type { DesktopMac } from '../platform/mac'

/**
 * The dates are turned into text, so that they print between quotes like the other values and the
 * reader below can find them.
 */
const SCRIPT = `tell application "Notes"
  set found to {}
  repeat with one in every note
    set end of found to {|id|:id of one, |title|:name of one, |body|:body of one, |creationDate|:(creation date of one) as text, |modificationDate|:(modification date of one) as text}
  end repeat
  return found
end tell`

const LIMITS = { timeout: 60_000, mostBytes: 50 * 1024 * 1024 }
const ESCAPED: Readonly<Record<string, string>> = { n: '\n', r: '\r', t: '\t' }

const log = new EnhancedLogger('app')

/**
 * Reads a printed list of records: `{{|id|:"1", title:"A \"b\""}, …}`. It goes from text to text, because
 * inside one, braces, commas and bars mean nothing.
 */
function processAppleScriptOutput(printed: string): AppleNote[] {
  const notes: Record<string, string>[] = []
  let at = 0
  // Each round takes one quoted text. Between rounds `at` stands just behind the last closing
  // quote, so a brace inside a text is not taken for structure.
  for (let opening; (opening = printed.indexOf('"', at)) >= 0;) {
    const before = printed.slice(at, opening)
    // The label ends right before the quote: `{{|id|:` gives id, and `, title:` gives title.
    const [, label] = /(?<!\w)(\w+)\|?:(?:date )?$/.exec(before) ?? []
    // A brace between two texts opens the next record. The two in `{{` still add one note.
    if (before.includes('{')) notes.push({})
    const note = notes.at(-1)
    if (!label || !note) throw new Error('A text belongs to no note')
    // A backslash takes the sign after it along, so an escaped quote does not end the text.
    for (at = opening + 1; printed[at] !== '"'; at += printed[at] === '\\' ? 2 : 1)
      if (at >= printed.length) throw new Error('A text has no end')
    // The cut ends before the closing quote, and `at++` then steps past it for the next search.
    note[label] = printed
      .slice(opening + 1, at++)
      .replace(/\\(.)/gs, (_, sign: string) => ESCAPED[sign] ?? sign)
  }
  // Catches a list that is cut off between two texts, which the loop reads without complaint.
  if (!printed.endsWith(notes.length ? '}}' : '{}')) throw new Error('The list has no end')
  return notes as AppleNote[]
}

export function notesFailure(error: unknown, message?: string): AppleNotesAnswer {
  const reason = messageOf(error)
  if (/denied|permission|not authori[sz]ed/i.test(reason))
    message ??= '访问备忘录被拒绝，请在系统偏好设置中允许访问'
  // A message that is already set stays: the caller's comes first, then the refusal, then the
  // timeout.
  if (/timeout|timed out/i.test(reason)) message ??= 'AppleScript 执行超时'
  return { status: 'error', message: message ?? '同步备忘录失败', error: reason }
}

export async function getAllNotes(mac: DesktopMac | undefined, format = 'json'): Promise<AppleNotesAnswer> {
  if (!mac) return notesFailure('unavailable')
  let printed: string
  try {
    // Without the trim, a line break at the end would fail the check for the closing braces.
    printed = (await mac.runAppleScript(SCRIPT, LIMITS)).trim()
  } catch (error) {
    // The runner's own words may quote a note.
    log.warn('The notes could not be read')
    return notesFailure(error)
  }
  if (format !== 'json') return { status: 'success', content: printed }
  try {
    const notes = processAppleScriptOutput(printed)
    return { status: 'success', count: notes.length, notes }
  } catch (error) {
    return notesFailure(error, '解析备忘录内容失败')
  }
}
