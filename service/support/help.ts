/** The help documents: `documents/LANGUAGE/SUBJECT.md`, whose first line is the title. */
import { escapeText } from '@common/memos/markup'
import {
  HELP_SUBJECTS,
  helpCategoryId,
  helpDocumentId,
  type HelpCategory,
  type HelpDocument,
} from '@common/service/support'
import { LANGUAGE_NAMES, type Language } from '@common/texts/define'

/**
 * The keys are the relative paths as written in the pattern, and `documentsIn` has to build
 * exactly the same ones.
 */
const files = import.meta.glob<string>('./documents/*/*.md', {
  query: '?raw',
  import: 'default',
  eager: true,
})

const EXCERPT_CHARACTERS = 140
const CHARACTERS_BEFORE_HIT = 20

function documentsIn(language: 'zh' | 'en'): HelpDocument[] {
  return HELP_SUBJECTS.map((subject) => {
    // A subject without a file in this language throws here, so each subject needs its document in
    // both languages.
    const [heading = '', ...lines] = files[`./documents/${language}/${subject}.md`]!.split('\n')
    const title = heading.replace(/^# /, '')
    return { doc_id: helpDocumentId(subject, language), title, content: lines.join('\n').trim() }
  })
}

/** The reader's own comes first. */
const languagesFor = (reader: Language) =>
  reader === 'en' ? (['en', 'zh'] as const) : (['zh', 'en'] as const)

export const listCategories = (reader: Language): HelpCategory[] =>
  languagesFor(reader).map((language) => ({
    category_id: helpCategoryId(language),
    name: LANGUAGE_NAMES[language],
    docs: documentsIn(language).map(({ doc_id, title }) => ({ doc_id, title })),
  }))

export const findDocument = (id: number | null): HelpDocument | undefined =>
  [...documentsIn('zh'), ...documentsIn('en')].find(({ doc_id }) => doc_id === id)

/** Latin letters count from the beginning of a word: "AI" doesn't find "daily". */
const patternOf = (word: string) =>
  (/^\w/.test(word) ? '\\b' : '') + word.slice(0, 100).replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')

/** The documents that hold every word, those with one in the title first. Title and excerpt are markup. */
export function searchDocuments(keyword: string, reader: Language): HelpDocument[] {
  // Only the first ten words count, so " AI  memo " gives "ai" and "memo". Blank input gives none
  // and must end here, since an empty pattern would match everywhere.
  const words = keyword.toLowerCase().split(/\s+/).filter(Boolean).slice(0, 10)
  if (words.length === 0) return []
  const patterns = words.map(patternOf)
  // The group makes `split` keep the hits, which then stand at the odd indexes. Without a "g" flag
  // the expression holds no position between calls, so it can be shared by `marked`, the sort and
  // the search.
  const anyWord = new RegExp(`(${patterns.join('|')})`, 'i')
  const marked = (text: string) =>
    text
      .split(anyWord)
      .map((piece, index) => (index % 2 ? `<em>${escapeText(piece)}</em>` : escapeText(piece)))
      .join('')

  // The sort is stable, so within the title hits and within the rest the reader's language stays
  // first.
  return languagesFor(reader)
    .flatMap(documentsIn)
    .map((document) => ({ ...document, content: plainText(document.content) }))
    .filter(({ title, content }) =>
      patterns.every((pattern) => new RegExp(pattern, 'i').test(`${title} ${content}`)),
    )
    .sort((a, b) => Number(anyWord.test(b.title)) - Number(anyWord.test(a.title)))
    .map(({ doc_id, title, content }) => {
      // A hit at 50 gives an excerpt from 30 to 170. A word found only in the title gives -1, and
      // the excerpt starts at 0.
      const start = Math.max(content.search(anyWord) - CHARACTERS_BEFORE_HIT, 0)
      const end = start + EXCERPT_CHARACTERS
      const excerpt = (start > 0 ? '…' : '') + content.slice(start, end) + (end < content.length ? '…' : '')
      // The excerpt is cut before it is marked, so no cut can fall inside a tag or an entity.
      return { doc_id, title: marked(title), content: marked(excerpt) }
    })
}

/**
 * Marks at the beginning of a line go first, while the line breaks that show them are still there.
 */
const plainText = (markdown: string) =>
  markdown
    .replace(/^(#+|-|\d\.) |\*\*|`/gm, '')
    .replace(/\s+/g, ' ')
    .trim()
