/** How a memo is shown: the card, its text as markup and as plain text, and the viewer of its files. */
export { default as Memo } from './card/Memo.vue'
export { deleteMemos } from './card/deletion'
export type { MemoCardEvents, MemoCardProps, ThreadView } from './card/memoCard'
export { default as SelectionMark } from './card/SelectionMark.vue'
export { displayedUpdatedAt, toMinute } from './card/times'

export { MemoUtil } from './content/memoUtil'
export { memoHtmlToPlainText } from './content/plainText'
export { copyHtmlAndText } from './content/richClipboard'
export { sanitizeHtmlStrict, sanitizeMemoHtml } from './content/sanitize'

export { recoverMemoPreviewImage } from './media/imageRecovery'
export { hideImageRefPreview, showImageRefPreview } from './media/imageRefPreview'
export { livePhotoVideo } from './media/livePhotos'
export { MemoMediaViewer } from './media/viewer'
