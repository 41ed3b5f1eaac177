/** The one list of the client, for every view that shows many memos. `home/MemoList.vue` shows how the parts meet. */
export { default as BackToTop } from './rows/BackToTop.vue'
export { default as ListEnd } from './rows/ListEnd.vue'
export { default as LongList } from './rows/LongList.vue'
export { default as MemoRows } from './rows/MemoRows.vue'
export { useMemoPages } from './rows/useMemoPages'
export { useListEvents } from './home/useListEvents'

export { multiSelectEntry, sortEntry } from './header/headerMenu'
export { default as NavigationBar } from './header/NavigationBar.vue'

export { MultiSelect } from './selection/lazyMultiSelect'
export { default as MultiSelectHeader } from './selection/MultiSelectHeader.vue'
