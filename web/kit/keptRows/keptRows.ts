/**
 * A row in which somebody writes stays where it is, with its editor, whatever becomes of it or of its list, until they
 * close it. `KeptRows`, `LongList` and `SortableList` hold to that by themselves, and a memo's card is drawn only in
 * one of them.
 *
 * The card tells its row, the row its list and all views around. Another list of its own kind is made like this:
 *
 *     const { rows, drawnKey } = useKeptRows(() => props.rows, props.keyOf)
 *     <KeptRow v-for="row in rows" :key="drawnKey(row)" :row-key="keyOf(row)">…</KeptRow>
 */
import {
  computed,
  defineComponent,
  inject,
  type InjectionKey,
  onScopeDispose,
  provide,
  shallowReactive,
  shallowRef,
} from 'vue'
import { changedSides, keepWritten } from './keepWritten'

type Tell = (writer: symbol, isWriting: boolean) => void

/** What lies around a card, from the inside out. */
const surroundings: InjectionKey<{ tell: Tell; isRow: boolean }> = Symbol('what lies around a card')
const list: InjectionKey<(rowKey: unknown, isWritten: boolean) => void> = Symbol('the list of a row')

/** For a view: whether somebody writes in one of its cards, however deep that lies. */
export function useWriting() {
  const around = inject(surroundings, undefined)
  const writers = shallowReactive(new Set<symbol>())
  provide(surroundings, {
    isRow: !!around?.isRow,
    tell(writer, isWriting) {
      if (isWriting) writers.add(writer)
      else writers.delete(writer)
      around?.tell(writer, isWriting)
    },
  })
  return computed(() => writers.size > 0)
}

/** For a card: it says when somebody begins to write in it, and when they have closed the editor. */
export function useOwnWriting(): (isWriting: boolean) => void {
  const around = inject(surroundings, undefined)
  if (!around?.isRow)
    throw new Error('Draw this in KeptRows, or another list would take it away from who writes in it')
  const self = Symbol('writer')
  const tell = (isWriting: boolean) => around.tell(self, isWriting)
  onScopeDispose(() => tell(false))
  return tell
}

/** `listId` changes when the rows are those of another list. What was written in this one waits as a draft. */
export function useKeptRows<Row>(
  current: () => readonly Row[],
  keyOf: (row: Row) => unknown,
  listId?: () => unknown,
) {
  /** The keys of the rows in which somebody writes. */
  const written = shallowRef<ReadonlySet<unknown>>(new Set())
  provide(list, (key, isWritten) => {
    if (isWritten === written.value.has(key)) return
    const others = [...written.value].filter((other) => other !== key)
    written.value = new Set(isWritten ? [...others, key] : others)
  })

  interface Shown {
    listId: unknown
    rows: readonly Row[]
    /** Rows that are drawn under another key than their own. */
    redrawn: ReadonlyMap<unknown, symbol>
  }
  const shown = computed<Shown>((before) => {
    const next = { listId: listId?.(), redrawn: before?.redrawn ?? new Map() }
    const former = before?.listId === next.listId ? (before?.rows ?? []) : []
    const rows = keepWritten(former, current(), keyOf, written.value)
    if (!before || !written.value.size) return { ...next, rows }
    // An element that is moved in the page loses the focus in the middle of a word. So the others move: those that
    // change sides with it are drawn anew.
    const moved = changedSides(before.rows, rows, keyOf, written.value)
    const redrawn = moved.length
      ? new Map([...next.redrawn, ...moved.map((key) => [key, Symbol('drawn anew')] as const)])
      : next.redrawn
    return { ...next, rows, redrawn }
  })

  return {
    rows: computed(() => shown.value.rows),
    written,
    drawnKey: (row: Row) => (shown.value.redrawn.get(keyOf(row)) ?? keyOf(row)) as PropertyKey,
  }
}

/** A row of such a list. It draws only what it holds. */
export const KeptRow = defineComponent(
  (props: { rowKey: unknown }, { slots }) => {
    const tellList = inject(list)!
    const around = inject(surroundings, undefined)
    const writers = new Set<symbol>()
    provide(surroundings, {
      isRow: true,
      tell(writer, isWriting) {
        if (isWriting) writers.add(writer)
        else writers.delete(writer)
        tellList(props.rowKey, writers.size > 0)
        around?.tell(writer, isWriting)
      },
    })
    return () => {
      const content = slots.default!()
      return content.length === 1 ? content[0] : content
    }
  },
  { name: 'KeptRow', props: ['rowKey'] },
)
