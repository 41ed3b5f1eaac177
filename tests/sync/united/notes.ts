/** Short notes as people write them, and what they change in them. */
import type { Chance } from '../chance'

export interface Word {
  /** Stays the same through all edits, so that it can be told from another word with the same letters. */
  id: number
  text: string
  isBold?: boolean
}

export interface Line {
  id: number
  kind: 'p' | 'ul' | 'ol'
  /** 1 for an item of a list within a list. */
  level: 0 | 1
  words: Word[]
}

export interface Note {
  style: Style
  /** What stands between two words. */
  joint: string
  lines: Line[]
}

// --- Vocabulary. Many lines begin alike on purpose: that is where a merge errs.

interface Manner {
  joint: string
  line: (chance: Chance) => string[]
  word: (chance: Chance) => string
}

const NAMES = ['Anna', 'Bo', 'Chris', 'Dora', 'Emil', 'Fay', 'Gus']
let lastId = 0

/** Mostly one that stands nowhere else. */
const name = (chance: Chance): string => chance.pick(NAMES) + (chance.below(3) ? lastId : '')
const several = (chance: Chance, least: number, most: number, words: readonly string[]): string[] =>
  Array.from({ length: least + chance.below(most - least + 1) }, () => chance.pick(words)).filter(
    // Nobody could say which of two was deleted.
    (word, at, all) => word !== all[at - 1],
  )

const PROSE = 'the a and was not we to of café naïve I is house, tree. Anna Bo Chris'.split(' ')
const CHINESE = '牛奶 鸡蛋 面包 很好 妈妈 打电话 ， 去 上海 3 个'.split(' ')
const TIMES = '10:30 3:30 2026-12-25 12/25 25.12. 8-10 5% $20 555-1234'.split(' ')
const OTHER_TIMES = '9:15 10:45 2026-11-27 11/27 27.12. 9-10 5-7 $25 555-9876'.split(' ')

const MANNERS = {
  todo: {
    joint: ' ',
    line: (chance) => [
      chance.pick(['Call', 'Call', 'Buy', 'Ask']),
      name(chance),
      ...several(chance, 0, 1, ['today', 'tomorrow', 'at', 'again']),
    ],
    word: name,
  },
  shopping: {
    joint: ' ',
    line: (chance) => [
      ...(chance.below(3) ? [] : [String(1 + chance.below(9))]),
      chance.pick(['milk', 'eggs', 'oat', 'bread', 'jam', 'tea', 'rice', '🍎', '👩‍👩‍👧']),
      ...(chance.below(3) ? [] : [name(chance)]),
    ],
    word: name,
  },
  prose: { joint: ' ', line: (chance) => several(chance, 4, 15, PROSE), word: name },
  chinese: {
    joint: '',
    line: (chance) => [chance.pick(['买', '买', '给', '今天', '和']), ...several(chance, 1, 5, CHINESE)],
    word: (chance) => chance.pick([...'茶米鱼肉盐糖']) + chance.pick([...'甲乙丙丁戊己庚辛']),
  },
  arabic: {
    joint: ' ',
    line: (chance) => several(chance, 2, 6, 'حليب خبز بيض اليوم من إلى شاي'.split(' ')),
    word: (chance) => chance.pick(['تفاح', 'قهوة', 'ماء']) + String(lastId),
  },
  dates: {
    joint: ' ',
    line: (chance) => [
      chance.pick(['Dentist', 'Meeting', 'Train', 'Party']),
      chance.pick(['at', 'on']),
      chance.pick(TIMES),
    ],
    word: (chance) => chance.pick([...OTHER_TIMES, name(chance)]),
  },
  tags: {
    joint: ' ',
    line: (chance) => [
      `#${chance.pick(['work', 'home', 'work/plan', '日记'])}`,
      chance.pick(['Call', 'note', 'idea']),
      name(chance),
    ],
    word: name,
  },
} satisfies Record<string, Manner>

export type Style = keyof typeof MANNERS

const newWord = (text: string): Word => ({ id: ++lastId, text })

function newLine(style: Style, chance: Chance, like?: Line): Line {
  const words = MANNERS[style].line(chance).map(newWord)
  return { id: ++lastId, kind: like?.kind ?? 'p', level: like?.level ?? 0, words }
}

export function newNote(chance: Chance): Note {
  lastId = 0
  const style = chance.weighted({ todo: 4, shopping: 4, prose: 3, chinese: 3, arabic: 1, dates: 1, tags: 1 })
  const kind = chance.weighted({ p: 5, ul: 3, ol: 2 })
  const lines: Line[] = []
  const hasGaps = chance.below(style === 'prose' ? 2 : 8) === 0
  for (let left = 1 + chance.below(style === 'prose' ? 3 : 8); left > 0; left--) {
    const isHeading = !lines.length && chance.below(2) === 0
    const line = { ...newLine(style, chance), kind: isHeading ? 'p' : kind }
    const isNested = line.kind !== 'p' && lines.at(-1)?.kind === line.kind && chance.below(5) === 0
    lines.push({ ...line, level: isNested ? 1 : 0 })
    if (hasGaps && line.kind === 'p' && left > 1) lines.push({ id: ++lastId, kind: 'p', level: 0, words: [] })
  }
  return { style, joint: MANNERS[style].joint, lines }
}

// --- Edits

/** How often people do what. */
const EDITS = {
  addAtEnd: 8,
  addLine: 5,
  append: 6,
  insertWord: 5,
  replaceWord: 5,
  tick: 3,
  deleteLine: 4,
  deleteWord: 3,
  move: 1,
  makeBold: 1,
  split: 1,
  join: 1,
  paste: 1,
  changeList: 1,
}

export interface Edited {
  note: Note
  /** The lines of the note before in which something was changed, or which went away or elsewhere. */
  touched: Set<number>
  did: string[]
}

/** One to three things that somebody does to a note before it is saved. */
export function edit(before: Note, chance: Chance): Edited {
  for (;;) {
    const edited = tryEdit(before, chance)
    if (isClear(before, edited)) return edited
  }
}

/**
 * Whether the two texts say what was done. Who deletes "milk" and writes "oat milk" below has changed a line, for all that
 * a merge can know. Nor can it know which of two equal lines was meant.
 */
function isClear(before: Note, { note, touched }: Edited): boolean {
  const known = new Set(before.lines.flatMap(({ words }) => words.map(({ id }) => id)))
  const changed = before.lines.filter(({ id }) => touched.has(id))
  const isLike = (line: Line) => (other: Line) =>
    other !== line && line.words.length > 0 && textOf(other, '') === textOf(line, '')
  if (changed.some((line) => before.lines.some(isLike(line)))) return false
  return note.lines.every(({ words }) => {
    const isNew = words.every(({ id }) => !known.has(id))
    return changed.every((line) => {
      const again = words.filter(
        ({ id, text }) => !known.has(id) && line.words.some((word) => word.text === text),
      )
      return isNew
        ? !again.length || again.length * 2 < Math.min(words.length, line.words.length)
        : !again.length
    })
  })
}

function tryEdit(before: Note, chance: Chance): Edited {
  const note = structuredClone(before)
  const { lines, style } = note
  const touched = new Set<number>()
  const did: string[] = []
  for (let left = Number(chance.weighted({ 1: 7, 2: 2, 3: 1 })); left > 0; left--) {
    const what = chance.weighted(EDITS)
    const at = chance.below(lines.length)
    const line = lines[at]
    did.push(`${what} ${at + 1}`)
    if (!line) {
      lines.push(newLine(style, chance))
      continue
    }
    const { words } = line
    const place = chance.below(words.length || 1)
    const some = () => newWord(MANNERS[style].word(chance))
    if (what === 'addAtEnd') lines.push(newLine(style, chance, lines.at(-1)))
    else if (what === 'addLine') lines.splice(at, 0, newLine(style, chance, line))
    else if (what === 'paste')
      lines.splice(at + 1, 0, ...Array.from({ length: 1 + chance.below(3) }, () => newLine(style, chance)))
    else touched.add(line.id)

    if (what === 'append') words.push(...Array.from({ length: 1 + chance.below(2) }, some))
    else if (what === 'insertWord') words.splice(chance.below(words.length + 1), 0, some())
    else if (what === 'replaceWord') words.splice(place, 1, some())
    else if (what === 'tick') words.unshift(newWord(note.joint ? 'x' : '✅'))
    else if (what === 'deleteLine') lines.splice(at, 1)
    else if (what === 'deleteWord') words.splice(place, 1)
    else if (what === 'move') lines.splice(chance.below(lines.length), 0, ...lines.splice(at, 1))
    else if (what === 'makeBold')
      words.slice(place, place + 3).forEach((word) => (word.isBold = !word.isBold))
    else if (what === 'split') lines.splice(at + 1, 0, { ...line, id: ++lastId, words: words.splice(place) })
    else if (what === 'join') {
      const [next] = lines.splice(at + 1, 1)
      words.push(...(next?.words ?? []))
      if (next) touched.add(next.id)
    } else if (what === 'changeList') {
      const kind = chance.pick(['p', 'ul', 'ol'] as const)
      for (const other of lines) {
        if (other.kind !== line.kind || other === line) continue
        other.kind = kind
        touched.add(other.id)
      }
      line.kind = kind
    }
  }
  return { note, touched, did }
}

// --- As the editor stores it

const escape = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')

export const textOf = ({ words }: Pick<Line, 'words'>, joint: string): string =>
  words.map(({ text }) => text).join(joint)

function paragraph({ words }: Line, joint: string): string {
  const pieces = words.map(({ text, isBold }, at) => {
    const [isAfterBold, isBeforeBold] = [at > 0 && words[at - 1]!.isBold, words[at + 1]?.isBold]
    const before = at ? joint : ''
    if (!isBold) return before + escape(text)
    return `${isAfterBold ? before : `${before}<strong>`}${escape(text)}${isBeforeBold ? '' : '</strong>'}`
  })
  return `<p>${pieces.join('')}</p>`
}

export function htmlOf({ lines, joint }: Note): string {
  let html = ''
  for (let at = 0; at < lines.length;) {
    const { kind } = lines[at]!
    if (kind === 'p') {
      html += paragraph(lines[at++]!, joint)
      continue
    }
    const start = at
    while (lines[at]?.kind === kind) at++
    html += list(lines.slice(start, at), kind, joint)
  }
  return html
}

function list(lines: readonly Line[], kind: 'ul' | 'ol', joint: string): string {
  let [items, number] = ['', 0]
  for (let at = 0; at < lines.length;) {
    const start = at++
    while (lines[at]?.level === 1) at++
    const nested = lines.slice(start + 1, at).map((line) => ({ ...line, level: 0 as const }))
    const marker = kind === 'ol' ? ` data-list-marker="${++number}."` : ''
    const rest = nested.length ? list(nested, kind, joint) : ''
    items += `<li${marker}>${paragraph(lines[start]!, joint)}${rest}</li>`
  }
  return `<${kind} data-list-layout="${kind === 'ul' ? 'bullet' : 'ordered'}">${items}</${kind}>`
}
