import { defineTexts } from './define'

/** The memo lists: the home page's and the recycle bin. */
export default defineTexts('memo_list', {
  name: { zh: '笔记', en: 'MEMOs', 'zh-TW': '筆記' },
  loading: { zh: 'loading', en: 'Loading...', 'zh-TW': 'loading' },
  end: { zh: '已全部加载笔记', en: 'All MEMOs loaded', 'zh-TW': '已全部加載筆記' },
  empty_content: { zh: '暂无内容', en: 'Empty...', 'zh-TW': '暫無內容' },
  empty: { zh: '暂无内容', en: 'No content yet', 'zh-TW': '暫無內容' },
  failed: { zh: '未能读取笔记', en: 'The memos could not be read.', 'zh-TW': '未能讀取筆記' },
  wechat_input: { zh: '微信输入', en: 'WeChat input', 'zh-TW': '微信輸入' },
  back_to_top: { zh: '回到顶部', en: 'Back to top', 'zh-TW': '回到頂部' },

  offline: {
    zh: '离线状态，数据可能不是最新',
    en: 'Offline, data may not be up to date',
    'zh-TW': '離線狀態，資料可能不是最新',
  },
  offline_update: {
    zh: '离线模式，{count} 条修改待同步',
    en: 'Offline mode, {count} change needs to be synchronized | Offline mode, {count} changes need to be synchronized',
    'zh-TW': '離線模式，{count} 條修改待同步',
  },
  offline_try: { zh: '，点此重试', en: ', Click here to try again', 'zh-TW': '，點此重試' },
})
