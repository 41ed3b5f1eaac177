import { defineTexts } from './define'

/** The statistics page. */
export default defineTexts('pages', {
  RecordStat: {
    title: { zh: '记录统计', en: 'Statistics', 'zh-TW': '記錄統計' },
    share: { zh: '分享', en: 'Share', 'zh-TW': '分享' },
    chooseMonth: { zh: '选择月份：{month}', en: 'Choose a month: {month}', 'zh-TW': '選擇月份：{month}' },
    stat: {
      memo: { zh: '笔记', en: 'MEMO', 'zh-TW': '筆記' },
      words: { zh: '字数', en: 'Words', 'zh-TW': '字數' },
      count: { zh: '单日最多条数', en: 'Max memos a day', 'zh-TW': '單日最多條數' },
      word_count: { zh: '单日最多字数', en: 'Max words a day', 'zh-TW': '單日最多字數' },
      day: { zh: '坚持记录天数', en: ' Recorded days', 'zh-TW': '堅持記錄天數' },
    },
    yearState: {
      zh: '最近一年记录 {count} 条笔记',
      en: 'Took {count} memos in last 365 days',
      'zh-TW': '最近一年記錄 {count} 條筆記',
    },
    charts: {
      tags: { zh: '标签树', en: 'Tag Tree', 'zh-TW': '標籤樹' },
      tagContent: { zh: '标签矩阵', en: 'Tag Matrix', 'zh-TW': '標籤矩陣' },
      words: { zh: '字数分布', en: 'Words', 'zh-TW': '字數分佈' },
      time: { zh: '时间分布', en: 'Time', 'zh-TW': '時間分佈' },
      channel: { zh: '平台分布', en: 'Platforms', 'zh-TW': '平臺分佈' },
      type: { zh: '媒体分布', en: 'Types', 'zh-TW': '媒體分佈' },
      tagsDescribe: {
        zh: '树状图，展示标签层级关系',
        en: 'Display the structure of tag hierarchy',
        'zh-TW': '樹狀圖，展示標籤層級關係',
      },
      labelContentDescribe: {
        zh: '矩阵图，展示标签层级关系',
        en: 'Display the distribution of memos',
        'zh-TW': '矩陣圖，展示標籤層級關係',
      },
      wordCountDescribe: {
        zh: '极坐标柱状图，展示笔记字数分布',
        en: 'Display general words of memos',
        'zh-TW': '極座標柱狀圖，展示筆記字數分佈',
      },
      timeDescribe: {
        zh: '散点图，展示记录时间分布',
        en: 'Display popular time of weekly records',
        'zh-TW': '散點圖，展示記錄時間分佈',
      },
      platformDescribe: {
        zh: '饼状图，展示记录平台分布',
        en: 'Display popular platform of records',
        'zh-TW': '餅狀圖，展示記錄平臺分佈',
      },
      typeDescribe: {
        zh: '饼状图，展示笔记媒体分布',
        en: 'Display popular memo types',
        'zh-TW': '餅狀圖，展示筆記媒體分佈',
      },
      action: { zh: '查看', en: 'View', 'zh-TW': '查看' },
      platform: { zh: '笔记平台分布', en: 'MEMO Platform distribution', 'zh-TW': '筆記平臺分佈' },
      memoTypes: { zh: '笔记媒体分布', en: 'Memo types', 'zh-TW': '筆記媒體分佈' },
      allTags: { zh: '全部标签', en: 'All tags', 'zh-TW': '全部標籤' },
      otherTags: { zh: '其余 {count} 个标签', en: '{count} more tags', 'zh-TW': '其餘 {count} 個標籤' },
      noTags: { zh: '还没有标签', en: 'No tags yet', 'zh-TW': '還沒有標籤' },
      noMemos: { zh: '还没有笔记', en: 'No memos yet', 'zh-TW': '還沒有筆記' },
    },
    chart: {
      less: { zh: '少', en: 'Less', 'zh-TW': '少' },
      more: { zh: '多', en: 'More', 'zh-TW': '多' },
      weekday: {
        sunday: { zh: '周日', en: 'Sun', 'zh-TW': '週日' },
        monday: { zh: '周一', en: 'Mon', 'zh-TW': '週一' },
        tuesday: { zh: '周二', en: 'Tue', 'zh-TW': '週二' },
        wednesday: { zh: '周三', en: 'Wed', 'zh-TW': '週三' },
        thursday: { zh: '周四', en: 'Thu', 'zh-TW': '週四' },
        friday: { zh: '周五', en: 'Fri', 'zh-TW': '週五' },
        saturday: { zh: '周六', en: 'Sat', 'zh-TW': '週六' },
      },
    },
    platform: {
      web: { zh: '网页', en: 'Web', 'zh-TW': '網頁' },
      wechat: { zh: '微信', en: 'WeChat', 'zh-TW': '微信' },
    },
    source: {
      other: { zh: '其他', en: 'Other', 'zh-TW': '其他' },
    },
    type: {
      text: { zh: '文本', en: 'Text', 'zh-TW': '文本' },
      image: { zh: '图片', en: 'Image', 'zh-TW': '圖片' },
      link: { zh: '链接', en: 'URL', 'zh-TW': '連結' },
    },
  },
})
