/** Looks at a picked video, and keeps it on this device if it can be uploaded. */
import { MAX_VIDEO_BYTES, normalizeVideoConfig } from '@common/memos/videoFiles'
import { getKeepOriginalVideo } from '@web/content/media/originalVideo'
import { DBUtil, type MemoFile, type VideoErrorCode } from '@web/data'
import { askVideoWorker } from '@web/data/videos/askVideoWorker'
import { useAppStore, useRootStore } from '@web/store'

/** A browser has the worker's script from then on, also when the connection is gone. */
export const loadVideoWorker = () => askVideoWorker('isLoaded', undefined)

export async function acceptEditorVideo(video: File): Promise<MemoFile | { refusal: VideoErrorCode }> {
  const info = useAppStore().fileStorageInfo
  if (video.size > MAX_VIDEO_BYTES) return { refusal: 'size' }
  if (info?.video?.enabled === false) return { refusal: 'disabled' }

  const settings = normalizeVideoConfig(info)
  const config = { ...settings, formats: [...settings.formats] }
  const isOriginal = config.originalEnabled && getKeepOriginalVideo(useRootStore().me?.id)
  const wish = { config, uploadMode: isOriginal ? 'original' : 'standard' } as const
  const { name, size } = video
  if (!size || !(await askVideoWorker('isUsableVideo', { video, name, ...wish })))
    return { refusal: 'format' }
  return { id: 0, type: 'video', name, size, videoRequestId: await DBUtil.keepVideo(video, wish) }
}
