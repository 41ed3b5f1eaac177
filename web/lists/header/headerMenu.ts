/** What can be done with a whole list: the menu of its top line. */
import type { MemoFilter } from '@web/data'
import { menuEntriesOf } from '@web/shell/features'
import { translate } from '@web/shell/i18n'
import { useMemoListStore, useSortMemoStore, type MemoFromFilter, type SortCondition } from '@web/store'
import { isUnfiltered, memoQuery } from '../home/memoQuery'
import type { BreadcrumbMenuEntry } from './breadcrumb'

declare module '@web/shell/features' {
  interface Menus {
    /** In the top line of the memo list; told its tag, and all that narrows it, if anything does. */
    'memo-list': { tag: string | null; filter: MemoFilter | null }
  }
}

const SORTINGS: [SortCondition, string][] = [
  ['sortedCreationTimesDesc', 'sortMemoOption2'],
  ['sortedCreationTimesAsc', 'sortMemoOption1'],
  ['sortedEditTimestampsDesc', 'sortMemoOption3'],
  ['sortedEditTimestampsAsc', 'sortMemoOption4'],
]

const SOURCES: [MemoFromFilter, string][] = [
  [null, 'components.MemoList.memoFromAll'],
  ['ai', 'components.Querybar.sourceAi'],
  ['api', 'components.Querybar.sourceApi'],
  ['paste', 'components.Memo.memo_from_paste'],
  ['human', 'components.MemoList.memoFromHuman'],
]

/** An entry whose submenu offers the choices, and that says which one holds. */
function choiceEntry(text: string, icon: string, children: BreadcrumbMenuEntry[]): BreadcrumbMenuEntry {
  const subtitle = children.find(({ isChosen }) => isChosen)?.title
  return { title: translate(text), icon, subtitle, children }
}

export function sortEntry(chosen: SortCondition, choose: (sort: SortCondition) => void): BreadcrumbMenuEntry {
  const choices = SORTINGS.map(([condition, key]) => ({
    title: translate(`components.MemoList.${key}`),
    isChosen: condition === chosen,
    run: () => choose(condition),
  }))
  return choiceEntry('components.MemoList.sortingMethod', 'sorting', choices)
}

function sourceEntry(): BreadcrumbMenuEntry {
  const store = useMemoListStore()
  const choices = SOURCES.map(([source, key]) => {
    const isChosen = source === store.memoFromFilter
    // Choosing the present source again shows all memos.
    return { title: translate(key), isChosen, run: () => store.setMemoFromFilter(isChosen ? null : source) }
  })
  return choiceEntry('components.MemoList.memoFromFilter', 'funnel', choices)
}

export const multiSelectEntry = (): BreadcrumbMenuEntry => ({
  title: translate('components.MemoList.multiSelect'),
  icon: 'circle-check',
  run: () => useMemoListStore().SetMultiSelect(true),
})

export function listMenu(tag: string | null = null): BreadcrumbMenuEntry[] {
  const subject = { tag, filter: isUnfiltered() ? null : memoQuery() }
  const sorting = useSortMemoStore()
  return [
    sortEntry(sorting.sortCondition, sorting.setSortCondition),
    sourceEntry(),
    multiSelectEntry(),
    ...menuEntriesOf('memo-list', subject).map(({ text, icon, run }) => ({
      title: translate(text),
      icon,
      run: () => run(subject),
    })),
  ]
}
