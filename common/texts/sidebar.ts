import { defineTexts } from './define'

export default defineTexts('sidebar', {
  stat: {
    memo: { zh: '笔记', en: 'MEMO', 'zh-TW': '筆記' },
    tag: { zh: '标签', en: 'TAG', 'zh-TW': '標籤' },
    day: { zh: '天', en: 'DAY', 'zh-TW': '天' },
  },
  heatgrid: { zh: '每天的笔记数', en: 'Memos by day', 'zh-TW': '每天的筆記數' },
  heatgridDay: { tip: { zh: ' 条笔记于 ', en: ' memo on ', 'zh-TW': ' 條筆記於 ' } },
  heatgridDays: { tip: { zh: ' 条笔记于 ', en: ' memos on ', 'zh-TW': ' 條筆記於 ' } },
  month: {
    1: { zh: '一月', en: 'Jan', 'zh-TW': '一月' },
    2: { zh: '二月', en: 'Feb', 'zh-TW': '二月' },
    3: { zh: '三月', en: 'Mar', 'zh-TW': '三月' },
    4: { zh: '四月', en: 'Apr', 'zh-TW': '四月' },
    5: { zh: '五月', en: 'May', 'zh-TW': '五月' },
    6: { zh: '六月', en: 'Jun', 'zh-TW': '六月' },
    7: { zh: '七月', en: 'Jul', 'zh-TW': '七月' },
    8: { zh: '八月', en: 'Aug', 'zh-TW': '八月' },
    9: { zh: '九月', en: 'Sep', 'zh-TW': '九月' },
    10: { zh: '十月', en: 'Oct', 'zh-TW': '十月' },
    11: { zh: '十一月', en: 'Nov', 'zh-TW': '十一月' },
    12: { zh: '十二月', en: 'Dec', 'zh-TW': '十二月' },
  },

  memo: { zh: '全部笔记', en: 'MEMO', 'zh-TW': '全部筆記' },
  memo_submenu: {
    show: { zh: '按类型筛选', en: 'Filter by type', 'zh-TW': '按類型篩選' },
    no_tag: { zh: '无标签', en: 'No Tag', 'zh-TW': '無標籤' },
    with_image: { zh: '有图片', en: 'With Image', 'zh-TW': '有圖片' },
    with_video: { zh: '有视频', en: 'With Video', 'zh-TW': '有影片' },
    with_voice: { zh: '有语音', en: 'With Voice', 'zh-TW': '有語音' },
    with_link: { zh: '有链接', en: 'With Link', 'zh-TW': '有連結' },
  },
  recycl: { zh: '回收站', en: 'Trash', 'zh-TW': '回收站' },

  pinned_tags: { zh: '置顶标签', en: 'Pinned tags', 'zh-TW': '置頂標籤' },
  allTags: { zh: '全部标签', en: 'All Tags', 'zh-TW': '全部標籤' },
  tagRow: {
    zh: '{tag}，{count} 条笔记',
    en: '{tag}, {count} memo | {tag}, {count} memos',
    'zh-TW': '{tag}，{count} 條筆記',
  },
  openTag: { zh: '展开', en: 'Expand', 'zh-TW': '展開' },
  closeTag: { zh: '收起', en: 'Collapse', 'zh-TW': '收起' },
  noTags: {
    zh: '在笔记里写 #标签，它会出现在这里',
    en: 'Write #tag in a memo and it shows up here',
    'zh-TW': '在筆記裡寫 #標籤，它會出現在這裡',
  },
  searchTags: { zh: '搜索标签', en: 'Search tags', 'zh-TW': '搜尋標籤' },
  endTagSearch: { zh: '结束搜索', en: 'End the search', 'zh-TW': '結束搜尋' },
  filterTags: { zh: '筛选', en: 'Filter', 'zh-TW': '篩選' },
  noTagFound: { zh: '没有找到标签', en: 'No tag found', 'zh-TW': '沒有找到標籤' },
})
