import { defineTexts } from './define'

export default defineTexts('components', {
  Memo: {
    grid: {
      share: { zh: '分享', en: 'Share', 'zh-TW': '分享' },
    },
  },
  shareMeme: {
    style5: {
      desc: { zh: '写下一条笔记', en: 'Write a memo', 'zh-TW': '寫下一條筆記' },
    },
  },
  shareZivo: {
    band: { zh: '{name} 的相关笔记', en: 'Related memos of {name}', 'zh-TW': '{name} 的相關筆記' },
    footer: {
      zh: '来自 kovra 相关笔记',
      en: 'From the kovra Relevant MEMOs',
      'zh-TW': '來自 kovra 相關筆記',
    },
    loading: {
      zh: '正在寻找相关笔记…',
      en: 'Looking for related memos…',
      'zh-TW': '正在尋找相關筆記…',
    },
    empty: { zh: '没有找到相关笔记', en: 'No related memos were found', 'zh-TW': '沒有找到相關筆記' },
    retry: {
      zh: '相关笔记未能加载，点击重试',
      en: 'The related memos did not load. Try again',
      'zh-TW': '相關筆記未能載入，點擊重試',
    },
    confirm: {
      text: {
        zh: '请至少选择 1 条相关笔记进行分享',
        en: 'Please select at least 1 relevant memo to share',
        'zh-TW': '請至少選擇 1 條相關筆記進行分享',
      },
      tips: { zh: '提示', en: 'Tips', 'zh-TW': '提示' },
      confirm: { zh: '好的', en: 'Ok', 'zh-TW': '好的' },
    },
  },
  MemoShareCard: {
    header: {
      text: { zh: '生成分享图片', en: 'Generate sharing pictures', 'zh-TW': '生成分享圖片' },
      loading: { zh: '生成中…', en: 'Generating…', 'zh-TW': '生成中…' },
      saveTips: {
        zh: '请右键点击图片，保存或复制',
        en: 'Please right click on the image to save or copy',
        'zh-TW': '請右鍵點擊圖片，儲存或複製',
      },
      h5saveTips: {
        zh: '长按图片，保存到相册',
        en: 'Long press the picture to save it to the album',
        'zh-TW': '長按圖片，儲存到相簿',
      },
      failed: {
        zh: '图片未能生成，请重试',
        en: 'The image could not be made. Please try again',
        'zh-TW': '圖片未能生成，請重試',
      },
      missingPictures: {
        zh: '{count} 张图片未能加载，不会出现在卡片中',
        en: '1 image did not load and is not on the card | {count} images did not load and are not on the card',
        'zh-TW': '{count} 張圖片未能載入，不會出現在卡片中',
      },
      settings: { zh: '卡片设置', en: 'Card settings', 'zh-TW': '卡片設定' },
      includeStat: { zh: '显示个人信息', en: 'Display personal information', 'zh-TW': '顯示個人資訊' },
      includeLogo: { zh: '显示 kovra 标志', en: 'Show kovra logo', 'zh-TW': '顯示 kovra 標誌' },
      includeTag: { zh: '显示笔记标签', en: "Display memo's tag", 'zh-TW': '顯示筆記標籤' },
    },
    styles: { zh: '卡片样式', en: 'Card styles', 'zh-TW': '卡片樣式' },
    sample: {
      zh: '#随想 把此刻的想法记下来，它会在某一天与另一个想法相遇，长成新的样子。',
      en: '#ideas Write the thought down. One day it will meet another and grow into something new.',
      'zh-TW': '#隨想 把此刻的想法記下來，它會在某一天與另一個想法相遇，長成新的樣子。',
    },
    style: {
      11: { zh: '日签', en: 'Dateline', 'zh-TW': '日簽' },
      12: { zh: '票根', en: 'Stub', 'zh-TW': '票根' },
      13: { zh: '手札', en: 'Jotter', 'zh-TW': '手札' },
      14: { zh: '备忘', en: 'Notes', 'zh-TW': '備忘' },
      1: { zh: '素白', en: 'Blanc', 'zh-TW': '素白' },
      2: { zh: '空笺', en: 'Vellum', 'zh-TW': '空箋' },
      3: { zh: '墨色', en: 'Sumi', 'zh-TW': '墨色' },
      4: { zh: '断章', en: 'Folio', 'zh-TW': '斷章' },
      5: { zh: '生花', en: 'Bloom', 'zh-TW': '生花' },
      6: { zh: '黑金', en: 'Noir', 'zh-TW': '黑金' },
      7: { zh: '旧页', en: 'Worn', 'zh-TW': '舊頁' },
      8: { zh: '浮光', en: 'Gleam', 'zh-TW': '浮光' },
    },
  },
})
