/**
 * Notices that the user begins a tag ("#") or a link to another memo ("@"), and keeps track of what follows.
 * It only tells; the list that opens is `SuggestionList.vue`.
 *
 * A suggestion begins and changes by writing alone: a caret that comes back to a finished tag opens nothing.
 * Text that an input method is still putting together counts once it is complete.
 */
import { type Editor, Extension } from '@tiptap/core'
import { type EditorState, Plugin, PluginKey } from '@tiptap/pm/state'
import { Decoration, DecorationSet } from '@tiptap/pm/view'
import { findTags } from '@common/memos/tagRule'
import { BEFORE_SIGN, PAUSES } from '@web/services/text'
import { blockText } from './changedRange'

export interface Suggestion {
  kind: 'tag' | 'relation'
  /** The place of "#" or "@". */
  from: number
  to: number
  /** What was typed behind it. */
  query: string
  /** The user closed its list. Writing on opens that of a tag again. */
  isDismissed: boolean
}

interface SuggestionOptions {
  /** Called with every change, and with null when the suggestion ends. */
  onChange: (suggestion: Suggestion | null) => void
  /** The list's answer to a key: whether it took it. */
  onKeyDown: (event: KeyboardEvent) => boolean
  /** Said behind a bare "#" or "@". */
  hint: (kind: Suggestion['kind']) => string
}

/** Nobody searches for more, and the work for a key stays the same in a long paragraph. */
const LONGEST_QUERY = 100

const TAG = new RegExp(`(?:^|${BEFORE_SIGN})#([^\\s#\\uFFFC]*)$`)
/** Words may follow one another, but not two spaces, nor one right behind the sign. */
const RELATION = new RegExp(
  `(?:^|${BEFORE_SIGN})@((?!\\s)(?:(?!\\s\\s|${BEFORE_SIGN}@)[^\\n\\uFFFC${PAUSES}])*)$`,
)
/** The "#" of an address is no tag's. */
const isTagAt = (text: string, place: number) => findTags(`${text}x`).some(({ index }) => index === place)

export function findSuggestion({ selection }: EditorState): Suggestion | null {
  const { $from, empty, from: to } = selection
  if (!empty || !$from.parent.isTextblock) return null
  const offset = $from.parentOffset
  const text = blockText($from.parent, Math.max(0, offset - LONGEST_QUERY), offset)
  for (const [kind, pattern] of [
    ['tag', TAG],
    ['relation', RELATION],
  ] as const) {
    const query = pattern.exec(text)?.[1]
    if (query === undefined || (kind === 'tag' && !isTagAt(text, text.length - query.length - 1))) continue
    return { kind, from: to - query.length - 1, to, query, isDismissed: false }
  }
  return null
}

const key = new PluginKey<Suggestion | null>('kovra-suggestions')
type Meta = 'dismiss' | 'composed'

export const Suggestions = Extension.create<SuggestionOptions>({
  name: 'suggestions',
  // Before the keys of lists and paragraphs.
  priority: 900,

  addProseMirrorPlugins() {
    const { onChange, onKeyDown, hint } = this.options
    const { editor } = this

    const plugin: Plugin<Suggestion | null> = new Plugin<Suggestion | null>({
      key,
      state: {
        init: () => null,
        apply(transaction, current, _before, state) {
          const meta = transaction.getMeta(key) as Meta | undefined
          if (meta === 'dismiss') return current && { ...current, isDismissed: true }
          if (editor.view.composing && meta !== 'composed') return current
          const found = findSuggestion(state)
          const isSame = found?.kind === current?.kind && found?.from === current?.from
          const isWritten = transaction.docChanged || meta === 'composed'
          if (!found || !(isSame || isWritten)) return null
          const staysDismissed = isSame && (!isWritten || found.kind === 'relation')
          return staysDismissed ? { ...found, isDismissed: current!.isDismissed } : found
        },
      },
      props: {
        handleKeyDown: (_view, event) => onKeyDown(event),
        decorations(state) {
          const suggestion = plugin.getState(state)
          if (!suggestion || suggestion.query || suggestion.isDismissed) return null
          const { $to } = state.selection
          const next = blockText($to.parent, $to.parentOffset).slice(0, 1)
          if (suggestion.kind === 'tag' && /\S/.test(next)) return null
          const draw = () => {
            const element = document.createElement('span')
            element.className = `tag-inline-hint ${next ? '' : 'is-at-end'}`
            element.ariaHidden = 'true'
            element.textContent = hint(suggestion.kind)
            return element
          }
          const widget = Decoration.widget(suggestion.to, draw, {
            side: 1,
            key: `hint-${suggestion.kind}-${!next}`,
          })
          return DecorationSet.create(state.doc, [widget])
        },
        handleDOMEvents: {
          compositionend(view) {
            setTimeout(() => {
              if (!view.isDestroyed && !view.composing) view.dispatch(view.state.tr.setMeta(key, 'composed'))
            })
          },
        },
      },
      view: () => ({
        update(view, before) {
          const suggestion = plugin.getState(view.state) ?? null
          if (suggestion !== plugin.getState(before)) onChange(suggestion)
        },
        destroy: () => onChange(null),
      }),
    })
    return [plugin]
  },
})

/** Closes the list of the suggestion and what is said behind a bare sign. */
export function dismissSuggestion({ state, view }: Editor): void {
  if (key.getState(state)?.isDismissed === false)
    view.dispatch(state.tr.setMeta(key, 'dismiss' satisfies Meta))
}
