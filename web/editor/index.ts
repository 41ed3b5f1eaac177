/** The editor of memos, for the views that hold one. */
export { default as KoEditor } from './KoEditor.vue'
export { default as FullScreenEditor } from './hosts/FullScreenEditor.vue'
export { useFullscreenEditorStore } from './hosts/fullscreenEditorStore'
export { beginEdit, editOfMemo, quoteOf } from './hosts/beginnings'
export { keepDraftsOfDeleted } from './saving/draftsOfDeleted'
export { isInOwnWindow, showEditorOf } from './saving/openEditors'
export type { KoEditorMethods, KoEditorProps, MovedDraft } from './editorProps'
export type { ClickRelPos } from './engine/caretAtClick'
