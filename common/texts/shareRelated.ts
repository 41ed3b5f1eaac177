import { defineTexts } from './define'

export default defineTexts('compinents', {
  shareZivo: {
    title: { zh: '分享相关笔记', en: 'Share Relevant MEMOs', 'zh-TW': '分享相關筆記' },
    desc: {
      zh: '最多选择 3 条笔记进行分享',
      en: 'Select up to 3 memos to share',
      'zh-TW': '最多選擇 3 條筆記進行分享',
    },
    next: { zh: '下一步', en: 'Next', 'zh-TW': '下一步' },
    creating: { zh: '正在生成图片…', en: 'Generating pictures...', 'zh-TW': '正在生成圖片…' },
    created: {
      zh: '图片已生成，右键即可复制或保存',
      en: 'The image generation is completed, right-click to copy or save',
      'zh-TW': '圖片已生成，右鍵即可複製或儲存',
    },
  },
})
