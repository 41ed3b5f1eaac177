/** What a memo holds, for card and editor alike: its text as markup and as plain text, and the viewer of its files. */
export { MemoUtil } from './text/memoUtil'
export { memoHtmlToPlainText } from './text/plainText'
export { copyMemos } from './text/copyMemos'

export { default as AudioPlayer } from './audio/AudioPlayer.vue'
export { useFilmAddress } from './media/freshAddress'
export { hideImageRefPreview, showImageRefPreview } from './media/imageRefPreview'
export { livePhotoVideo } from './media/livePhotos'
export { default as MediaThumbnail } from './media/MediaThumbnail.vue'
export { keepUpright, playFilm, playOn, skipEnd } from './media/playFilm'
export { default as SmallPicture } from './media/SmallPicture.vue'
export { MemoMediaViewer } from './media/viewer'
