import { defineTexts } from './define'

/** The search box, its filter panel, and the chips above the results. */
export default defineTexts('components', {
  Querybar: {
    dateRange: { zh: '时间范围', en: 'Date Range', 'zh-TW': '時間範圍' },
    thisMonth: { zh: '本月', en: 'This month', 'zh-TW': '本月' },
    lastMonth: { zh: '上月', en: 'Last month', 'zh-TW': '上月' },
    last7Days: { zh: '近 7 天', en: 'Last 7 days', 'zh-TW': '近 7 天' },
    last30Days: { zh: '近 30 天', en: 'Last 30 days', 'zh-TW': '近 30 天' },
    start_date: { zh: '开始日期', en: 'Start Date', 'zh-TW': '開始日期' },
    end_date: { zh: '结束日期', en: 'End Date', 'zh-TW': '結束日期' },
    tagLabel: { zh: '标签', en: 'Tags', 'zh-TW': '標籤' },
    containTag: { zh: '包含', en: 'Include', 'zh-TW': '包含' },
    notContainTag: { zh: '不包含', en: 'Exclude', 'zh-TW': '不包含' },
    noTag: { zh: '无标签', en: 'No tag', 'zh-TW': '無標籤' },
    tagSearchPlaceholder: { zh: '输入标签名搜索', en: 'Search tags', 'zh-TW': '輸入標籤名搜尋' },
    tagAddPlaceholder: { zh: '继续添加标签', en: 'Add another tag', 'zh-TW': '繼續添加標籤' },
    contentType: { zh: '包含内容', en: 'Content Type', 'zh-TW': '包含內容' },
    containImage: { zh: '图片', en: 'Images', 'zh-TW': '圖片' },
    containVideo: { zh: '视频', en: 'Video', 'zh-TW': '影片' },
    containLink: { zh: '链接', en: 'Links', 'zh-TW': '連結' },
    containRecord: { zh: '语音', en: 'Voice', 'zh-TW': '語音' },
    sourceLabel: { zh: '来源', en: 'Source', 'zh-TW': '來源' },
    search: { zh: '搜索', en: 'Search', 'zh-TW': '搜尋' },
    reset: { zh: '重置', en: 'Reset', 'zh-TW': '重置' },
    entrance: { zh: '筛选', en: 'Filter', 'zh-TW': '篩選' },
    tabSwitchHint: { zh: '按 Tab 切换模式', en: 'Press Tab to switch mode', 'zh-TW': '按 Tab 切換模式' },
    clearRecent: { zh: '清空', en: 'Clear', 'zh-TW': '清空' },
    clearText: { zh: '清除搜索内容', en: 'Clear the search text', 'zh-TW': '清除搜尋內容' },
    remove: { zh: '移除 {name}', en: 'Remove {name}', 'zh-TW': '移除 {name}' },
    count: { zh: '笔记（{total}）', en: 'MEMOs({total})', 'zh-TW': '筆記（{total}）' },
    tagChipMerged: {
      zh: '{mode}：#{tag} +{count}',
      en: '{mode}: #{tag} +{count}',
      'zh-TW': '{mode}：#{tag} +{count}',
    },
  },
  search: {
    home: { zh: '搜索', en: 'Search', 'zh-TW': '搜索' },
    results: { zh: '搜索结果', en: 'Search results', 'zh-TW': '搜尋結果' },
  },
})
