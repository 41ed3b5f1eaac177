import { defineTexts } from './define'

/** The top line of a memo list, and the menu in it. */
export default defineTexts('components', {
  MemoList: {
    location: { zh: '当前位置', en: 'You are here', 'zh-TW': '目前位置' },
    home: { zh: '首页', en: 'Home', 'zh-TW': '首頁' },
    hiddenItems: { zh: '中间的标签', en: 'Tags in between', 'zh-TW': '中間的標籤' },
    allMemos: { zh: '全部笔记', en: 'All MEMOs', 'zh-TW': '全部筆記' },

    sortingMethod: { zh: '排序方式', en: 'Sort by', 'zh-TW': '排序方式' },
    sortMemoOption2: {
      zh: '创建时间，从新到旧',
      en: 'Date Created, Newest First',
      'zh-TW': '創建時間，從新到舊',
    },
    sortMemoOption1: {
      zh: '创建时间，从旧到新',
      en: 'Date Created, Oldest First',
      'zh-TW': '創建時間，從舊到新',
    },
    sortMemoOption3: {
      zh: '编辑时间，从新到旧',
      en: 'Date Edited, Newest First',
      'zh-TW': '編輯時間，從新到舊',
    },
    sortMemoOption4: {
      zh: '编辑时间，从旧到新',
      en: 'Date Edited, Oldest First',
      'zh-TW': '編輯時間，從舊到新',
    },

    memoFromFilter: { zh: '笔记来源', en: 'Memo source', 'zh-TW': '筆記來源' },
    memoFromAll: { zh: '全部', en: 'All', 'zh-TW': '全部' },
    memoFromHuman: { zh: '手动创建', en: 'Manually created', 'zh-TW': '手動創建' },

    multiSelect: { zh: '多选笔记', en: 'Multi-select Memos', 'zh-TW': '多選筆記' },
    parentTag: { zh: '返回上一级标签', en: 'Return to the previous tag', 'zh-TW': '返回上一級標籤' },
    pin: { zh: '置顶', en: 'Top', 'zh-TW': '置頂' },
    unpin: { zh: '取消置顶', en: 'Cancel the top', 'zh-TW': '取消置頂' },
    rename: { zh: '编辑标签/图标', en: 'Edit tags/icons', 'zh-TW': '編輯標籤/圖標' },
    deleteMemo: { zh: '删除', en: 'Delete', 'zh-TW': '刪除' },
  },
  TagTree: {
    delete_tag_only: { zh: '仅移除标签', en: 'Remove Tag Only', 'zh-TW': '僅移除標籤' },
    delete_tag_and_memos: { zh: '删除标签和笔记', en: 'Delete Tag & MEMOs', 'zh-TW': '刪除標籤和筆記' },
  },
  Querybar: {
    sourceAi: { zh: 'AI', en: 'AI', 'zh-TW': 'AI' },
    sourceApi: { zh: 'API', en: 'API', 'zh-TW': 'API' },
  },
})
