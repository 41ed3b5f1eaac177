/** Looks at a video that was picked or comes from a backup, and keeps it on this device if it can be uploaded. */
import { MAX_VIDEO_BYTES, normalizeVideoConfig } from '@common/memos/videoFiles'
import { DBUtil, type MemoFile, type VideoErrorCode } from '@web/data'
import { askVideoWorker } from '@web/data/videos/askVideoWorker'
import { useAppStore, useRootStore } from '@web/store'
import { getKeepOriginalVideo } from './originalVideo'

/** Fetches all that a video needs later on. A browser has it from then on, also when the connection is gone. */
export const loadVideoCode = () =>
  Promise.all([askVideoWorker('isLoaded', undefined), import('@web/data/videos/uploadMemoVideo')])

export async function acceptVideo(
  video: File,
  /** Whether it is uploaded as it is, where the service allows that. */
  staysOriginal = getKeepOriginalVideo(useRootStore().me?.id),
): Promise<MemoFile | { refusal: VideoErrorCode }> {
  const info = useAppStore().fileStorageInfo
  if (video.size > MAX_VIDEO_BYTES) return { refusal: 'size' }
  if (info?.video?.enabled === false) return { refusal: 'disabled' }

  const settings = normalizeVideoConfig(info)
  const config = { ...settings, formats: [...settings.formats] }
  const uploadMode = config.originalEnabled && staysOriginal ? 'original' : 'standard'
  const wish = { config, uploadMode } as const
  const { name, size } = video
  if (!size || !(await askVideoWorker('isUsableVideo', { video, name, ...wish })))
    return { refusal: 'format' }
  return { id: 0, type: 'video', name, size, videoRequestId: await DBUtil.keepVideo(video, wish) }
}
