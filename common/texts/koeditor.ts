/*
 * Gives the memo editor its wording in three languages: the empty-field hint, formatting names,
 * tag and memo pickers, window and size controls, and the messages for uploads and saving. It is
 * static data passed once to defineTexts under 'koeditor'. Most texts sit directly below that
 * name, while imageRef groups the actions on an image reference and message groups what is
 * reported about files and saving. The limits quoted in the messages are only words, so they have
 * to be kept equal to the limits that are really applied.
 */
import { defineTexts } from './define'

/**
 * Only removeFile has a slot: with name "a.png" the English reads Remove “a.png”, the quotation
 * marks being part of the text. Three limits are written out as plain figures: 18 images, 16000px
 * and 30,000 characters. The Chinese texts give the last as 3 万 (3 萬), and 3 × 10,000 = 30,000, so
 * a changed limit must be converted there, not copied. saveError asks the user to copy the text
 * elsewhere, so it fits only while that text is still on screen. storedAnew covers a memo deleted
 * during editing, whose content was kept as a new memo.
 */
export default defineTexts('koeditor', {
  placeholder: { zh: '现在的想法是...', en: "What's on your mind?", 'zh-TW': '現在的想法是...' },
  editorName: { zh: '笔记内容', en: 'Memo', 'zh-TW': '筆記內容' },

  tag: { zh: '标签', en: 'Tag', 'zh-TW': '標籤' },
  image: { zh: '图片', en: 'Image', 'zh-TW': '圖片' },
  textStyle: { zh: '文字样式', en: 'Text style', 'zh-TW': '文字樣式' },
  bold: { zh: '加粗', en: 'Bold', 'zh-TW': '粗體' },
  underline: { zh: '下划线', en: 'Underline', 'zh-TW': '底線' },
  highlight: { zh: '高亮', en: 'Highlight', 'zh-TW': '螢光標記' },
  bulletList: { zh: '无序列表', en: 'Bullet list', 'zh-TW': '項目符號清單' },
  orderedList: { zh: '有序列表', en: 'Numbered list', 'zh-TW': '編號清單' },
  relation: { zh: '引用笔记', en: 'Link a memo', 'zh-TW': '引用筆記' },

  tagHint: { zh: '选择标签...', en: 'Choose a tag…', 'zh-TW': '選擇標籤…' },
  relationHint: { zh: '搜索笔记...', en: 'Search memos…', 'zh-TW': '搜尋筆記…' },
  tagNew: { zh: '新建', en: 'New', 'zh-TW': '新增' },
  imageRef: {
    unlink: { zh: '取消引用', en: 'Make it plain text', 'zh-TW': '取消引用' },
    view: { zh: '查看图片', en: 'View image', 'zh-TW': '檢視圖片' },
  },

  openInWindow: { zh: '在新窗口中写', en: 'Write in a new window', 'zh-TW': '在新視窗中寫' },
  expandEditor: { zh: '展开编辑器', en: 'Enlarge the editor', 'zh-TW': '展開編輯器' },
  collapseEditor: { zh: '收起编辑器', en: 'Make the editor small', 'zh-TW': '收起編輯器' },
  saveTips: { zh: '发布笔记', en: 'Save memo', 'zh-TW': '發佈筆記' },
  sent: { zh: '已发送', en: 'Sent', 'zh-TW': '已傳送' },
  cancel: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },

  removeFile: { zh: '移除「{name}」', en: 'Remove “{name}”', 'zh-TW': '移除「{name}」' },
  on_exceed_file_limit_pro: {
    zh: '最多上传 18 张图片',
    en: 'You can only upload a maximum of 18 images',
    'zh-TW': '最多上傳 18 張圖片',
  },
  message: {
    image_uploading: { zh: '图片上传中', en: 'Picture uploading', 'zh-TW': '圖片上傳中' },
    image_not_found: {
      zh: '图片加载失败，请重新上传',
      en: 'Image loading failed, please upload again',
      'zh-TW': '圖片載入失敗，請重新上傳',
    },
    image_failed_short: { zh: '上传失败', en: 'Upload failed', 'zh-TW': '上傳失敗' },
    image_tap_retry: { zh: '点击重试', en: 'Click to retry', 'zh-TW': '點擊重試' },
    image_too_large: {
      zh: '很抱歉，无法处理尺寸超过 16000px 的图片',
      en: 'Sorry, cannot process images larger than 16000px',
      'zh-TW': '很抱歉，無法處理尺寸超過 16000px 的圖片',
    },
    unsupport_file_type: { zh: '不支持的文件类型', en: 'Unsupported file', 'zh-TW': '不支援的檔案類型' },
    only_upload_image: { zh: '只能上传图片', en: 'Only upload image', 'zh-TW': '只能上傳圖片' },
    video_disabled: {
      zh: '暂不支持上传视频',
      en: 'Video upload is unavailable',
      'zh-TW': '暫不支援上傳影片',
    },
    over_limit: {
      zh: '当前 memo 已超出最长 3 万字限制，请精简',
      en: 'The memo has exceeded the maximum 30,000 characters limit, please simplify it.',
      'zh-TW': '目前 memo 已超出最長 3 萬字限制，請精簡',
    },
    empty_content: { zh: '不能保存空笔记哦', en: 'Please input something', 'zh-TW': '不能儲存空筆記哦' },
    abort_error: {
      zh: '硬盘空间不足，请清理缓存后再试',
      en: 'Hard disk space is not enough, try again after cleaning.',
      'zh-TW': '硬碟空間不足，請清理快取後再試',
    },
    saveError: {
      zh: '保存失败，请复制到其他地方，以防丢失',
      en: 'Failed to save, please copy to other place to prevent loss',
      'zh-TW': '儲存失敗，請複製到其他地方，以防遺失',
    },
    storedAnew: {
      zh: '原笔记已被删除，你写的内容已存为一条新笔记',
      en: 'The memo has been deleted. What you wrote is now a new memo.',
      'zh-TW': '原筆記已被刪除，你寫的內容已存為一則新筆記',
    },
  },
})
