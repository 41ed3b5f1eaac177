/** The unsaved text and pictures of one editor. Both outlive the editor; the pictures only until the page closes. */
import { onScopeDispose, watch } from 'vue'
import { pageStorage, useDraftStore } from '@web/store'
import type { Attachments } from '../attachments/useAttachments'

/** Writing takes as long as many keys: it waits until the last of some quick ones is on the screen. */
const WRITTEN_AFTER_MS = 100

export function useDraft(draftKey: string | undefined, isNewMemo: boolean, attachments: Attachments) {
  const images = useDraftStore()
  const imagesKey = `${draftKey}_images`
  const keepsImages = !!draftKey && isNewMemo

  let timer: number | undefined
  /** The text that is not written yet; null in it when nothing is unsaved any more. */
  let waiting: (() => string | null) | undefined

  function forget() {
    window.clearTimeout(timer)
    timer = undefined
    waiting = undefined
  }
  function flush() {
    if (waiting && draftKey) pageStorage.set(draftKey, waiting())
    forget()
  }
  window.addEventListener('pagehide', flush)
  document.addEventListener('visibilitychange', flush)
  onScopeDispose(() => {
    flush()
    window.removeEventListener('pagehide', flush)
    document.removeEventListener('visibilitychange', flush)
  })

  function saveImages() {
    const files = attachments.memoFiles()
    if (files.length) images.saveImages({ draftKey: imagesKey, images: files })
    else images.deleteImages({ draftKey: imagesKey })
  }
  if (keepsImages) watch(attachments.fileList, saveImages, { deep: true })

  return {
    read(): string | null {
      flush()
      return draftKey ? pageStorage.get(draftKey) : null
    },
    /** Keeps what the function answers then; null when nothing is unsaved. */
    write(html: () => string | null) {
      waiting = html
      timer ??= window.setTimeout(flush, WRITTEN_AFTER_MS)
    },
    restoreImages() {
      const kept = keepsImages ? images.getImages(imagesKey) : []
      if (!kept.length) return
      attachments.setFiles(kept)
      attachments.filesTouched.value = true
    },
    deleteDraft() {
      forget()
      if (draftKey) pageStorage.remove(draftKey)
      images.deleteImages({ draftKey: imagesKey })
    },
  }
}
