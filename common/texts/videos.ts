/*
 * Words the progress of a video upload and the reasons it can fail: size, format, lack of storage,
 * or a failure that may pass on a later try.
 */
import { defineTexts } from './define'

/**
 * The limit of 500 MB is written into each language, so a change of the limit has to be made here
 * three times.
 */
export default defineTexts('koeditor', {
  message: {
    video_uploading: { zh: '视频上传中', en: 'Video uploading', 'zh-TW': '影片上傳中' },
    video_too_large: {
      zh: '视频大小不能超过 500M',
      en: 'Video size cannot exceed 500MB',
      'zh-TW': '影片大小不能超過 500M',
    },
    video_unsupported_format: {
      zh: '暂不支持该视频格式',
      en: 'This video format is not supported yet',
      'zh-TW': '暫不支援該影片格式',
    },
    video_storage: {
      zh: '存储空间不足，无法上传该视频',
      en: 'Not enough storage to upload this video',
      'zh-TW': '儲存空間不足，無法上傳該影片',
    },
    video_upload_failed: {
      zh: '视频上传失败，请稍后重试',
      en: 'Video upload failed. Please try again later',
      'zh-TW': '影片上傳失敗，請稍後重試',
    },
  },
})
