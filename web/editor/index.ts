/** The editor of memos, for the views that hold one. */
export { default as KoEditor } from './KoEditor.vue'
export { default as FullScreenEditor } from './hosts/FullScreenEditor.vue'
export { useFullscreenEditorStore } from './hosts/fullscreenEditorStore'
export { editOfMemo, quoteOf } from './hosts/beginnings'
export { draftBase, noteDraftBase } from './saving/draftBase'
export type { KoEditorMethods, KoEditorProps, MovedDraft } from './editorProps'
export type { ClickRelPos } from './engine/caretAtClick'
