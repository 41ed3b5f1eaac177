/*
 * Covers what a user reads while playing or handling a memo's recording: the buttons, the question
 * before deleting, and how a download, a new transcription or an AI rewrite went. The last two
 * share the keys action, running, done and failed, so that either can be shown by swapping the
 * group's name.
 */
import { defineTexts } from './define'

/**
 * "delete" is a text and "del" a group because one key cannot be both: messagesOf takes a node
 * with en and zh strings for a text and drops whatever else is nested in it.
 */
export default defineTexts('components', {
  Memo: {
    audio: {
      collapse: { zh: '收起', en: 'Collapse', 'zh-TW': '收起' },
      source: { zh: '更多', en: 'Original Text', 'zh-TW': '更多' },
      play_error: {
        zh: '录音暂时无法播放',
        en: 'The recording cannot be played right now.',
        'zh-TW': '錄音暫時無法播放',
      },
    },
    live_photo_viewer_label: { zh: '实况', en: 'livephoto', 'zh-TW': '實況' },
  },
  AudioPlayer: {
    delete: { zh: '删除', en: 'Delete', 'zh-TW': '刪除' },
    del: {
      title: {
        zh: '删除录音后将无法恢复，确定要删除吗？',
        en: 'After deleting the recording, it will not be restored. Are you sure you want to delete it?',
        'zh-TW': '刪除錄音後將無法恢復，確定要刪除嗎？',
      },
      tips: { zh: '提示', en: 'Notice', 'zh-TW': '提示' },
      confirmButtonText: { zh: '确定删除', en: 'Delete', 'zh-TW': '確定刪除' },
      cancelButtonText: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },
    },
    download: { zh: '下载', en: 'Download', 'zh-TW': '下載' },
    downloadFail: {
      zh: '下载失败，请稍后重试',
      en: 'Download failed, please try again later',
      'zh-TW': '下載失敗，請稍後重試',
    },
    retry: {
      action: { zh: '重新识别', en: 'Transcribe again', 'zh-TW': '重新識別' },
      running: { zh: '识别中…', en: 'Transcribing…', 'zh-TW': '識別中…' },
      done: { zh: '转写完成', en: 'Transcribed', 'zh-TW': '轉寫完成' },
      failed: {
        zh: '转写失败，请稍后重试',
        en: 'Could not transcribe it. Please try again later',
        'zh-TW': '轉寫失敗，請稍後重試',
      },
    },
    polish: {
      action: { zh: 'AI 转写', en: 'Rewrite with AI', 'zh-TW': 'AI 轉寫' },
      running: { zh: '转写中…', en: 'Rewriting…', 'zh-TW': '轉寫中…' },
      done: { zh: 'AI 转写完成', en: 'Rewritten', 'zh-TW': 'AI 轉寫完成' },
      failed: {
        zh: 'AI 转写失败，请稍后重试',
        en: 'Could not rewrite it. Please try again later',
        'zh-TW': 'AI 轉寫失敗，請稍後重試',
      },
    },
  },
})
