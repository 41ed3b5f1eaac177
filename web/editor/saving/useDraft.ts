/** The unsaved text and pictures of one editor. Both outlive the editor; the pictures only until the page closes. */
import { watch } from 'vue'
import { pageStorage, useDraftStore } from '@web/store'
import type { Attachments } from '../attachments/useAttachments'

export function useDraft(draftKey: string | undefined, isNewMemo: boolean, attachments: Attachments) {
  const images = useDraftStore()
  const imagesKey = `${draftKey}_images`
  const keepsImages = !!draftKey && isNewMemo

  if (keepsImages)
    watch(
      attachments.fileList,
      () => {
        const files = attachments.memoFiles()
        if (files.length) images.saveImages({ draftKey: imagesKey, images: files })
        else images.deleteImages({ draftKey: imagesKey })
      },
      { deep: true },
    )

  return {
    read: (): string | null => (draftKey ? pageStorage.get(draftKey) : null),
    /** Null when nothing is unsaved. */
    write(html: string | null) {
      if (draftKey) pageStorage.set(draftKey, html)
    },
    restoreImages() {
      const kept = keepsImages ? images.getImages(imagesKey) : []
      if (!kept.length) return
      attachments.setFiles(kept)
      attachments.filesTouched.value = true
    },
    deleteDraft() {
      if (draftKey) pageStorage.remove(draftKey)
      images.deleteImages({ draftKey: imagesKey })
    },
  }
}
