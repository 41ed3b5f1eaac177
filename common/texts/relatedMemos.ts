/*
 * Texts for a memo's detail view and the three lists linked to it: memos it quotes, memos that
 * quote it, and related ones found by AI. Counted headers, the menu for switching between the
 * lists, and the empty states live in separate branches of the group 'components'.
 */
import { defineTexts } from './define'

/**
 * The keys zivo, quote and quoted occur under both sheetPage.memoDetail and dropdown.memoDetail,
 * once as a counted header and once as a menu label. The headers use three different placeholders,
 * liked_count, backlinked_count and count; with backlinked_count at 3 the English reads 'Quote by
 * 3 notes'. sheetPage is singular here, a different branch from the sheetPages of preferences.ts.
 * The minimum of 15 memos is written into turnOnHint.text in every language.
 */
export default defineTexts('components', {
  sheetPage: {
    memoDetail: {
      title: { zh: '笔记详情', en: 'MEMO Detail', 'zh-TW': '筆記詳情' },
      header: { zh: '当前笔记', en: 'Current Notes', 'zh-TW': '目前筆記' },
      memo_already_open: {
        zh: '正在浏览当前笔记',
        en: 'Browsing current notes',
        'zh-TW': '正在瀏覽目前筆記',
      },
      quote: {
        header: {
          zh: '{liked_count} 条引用笔记',
          en: '{liked_count} Quotation Notes',
          'zh-TW': '{liked_count} 則引用筆記',
        },
      },
      quoted: {
        header: {
          zh: '被 {backlinked_count} 条笔记引用',
          en: 'Quote by {backlinked_count} notes',
          'zh-TW': '被 {backlinked_count} 則筆記引用',
        },
      },
      zivo: {
        header: { zh: '{count} 条相关笔记', en: '{count} Related notes', 'zh-TW': '{count} 則相關筆記' },
        aiRelevanceHint: {
          zh: '相关度由 AI 计算，仅供参考',
          en: 'Note relevance is AI-calculated for reference only',
          'zh-TW': '相關度由 AI 計算，僅供參考',
        },
      },
    },
  },
  dropdown: {
    memoDetail: {
      title: { zh: '切换内容', en: 'Switch content', 'zh-TW': '切換內容' },
      zivo: { zh: '相关笔记', en: 'Related memos', 'zh-TW': '相關筆記' },
      quote: { zh: '引用', en: 'Quote', 'zh-TW': '引用' },
      quoted: { zh: '被引用', en: 'Cited', 'zh-TW': '被引用' },
    },
  },
  memoDetail: {
    empty: {
      text: { zh: '暂无相关笔记', en: 'No Relevant MEMOs', 'zh-TW': '暫無相關筆記' },
      description: {
        zh: '记录越多，关联越多，再多写几条试试。',
        en: 'Write more MEMOs to build correlation. Try some more Memos.',
        'zh-TW': '記錄越多，關聯越多，再多寫幾則試試。',
      },
    },
    turnOnHint: {
      text: {
        zh: '开启「相关笔记」需要至少 15 条记录',
        en: 'Relevant MEMOs need at least 15 memos',
        'zh-TW': '開啟「相關筆記」需要至少 15 則記錄',
      },
      description1: {
        zh: '相关笔记帮你发现记录之间隐藏的联系',
        en: 'Relevant MEMOs help you to find hidden correlations.',
        'zh-TW': '相關筆記幫你發現記錄之間隱藏的聯繫',
      },
      description2: {
        zh: '写得越多，发现的联系就越多',
        en: 'The more you write, the more correlation you will find.',
        'zh-TW': '寫得越多，發現的聯繫就越多',
      },
    },
  },
})
