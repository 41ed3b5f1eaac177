import { defineTexts } from './define'

/** Choosing several memos, and what is done with them together. */
export default defineTexts('components', {
  multiSelect: {
    actions: { zh: '对所选笔记', en: 'With the selected memos', 'zh-TW': '對所選筆記' },
    selected: {
      zh: '已选择 {count} 条笔记',
      en: '{count} memo selected | {count} memos selected',
      'zh-TW': '已選擇 {count} 條筆記',
    },
    done: { zh: '完成', en: 'Finish', 'zh-TW': '完成' },

    addTag: { zh: '添加标签', en: 'Add Tag', 'zh-TW': '添加標籤' },
    copy: { zh: '复制', en: 'Copy', 'zh-TW': '複製' },
    delete: { zh: '删除', en: 'Delete', 'zh-TW': '刪除' },

    deleteTitle: {
      zh: '删除 {count} 条笔记吗？',
      en: 'Delete {count} memo? | Delete {count} memos?',
      'zh-TW': '刪除 {count} 條筆記嗎？',
    },
    confirmDelete: {
      zh: '这些笔记将在“回收站”中保留 30 天',
      en: 'These notes will be kept in the Recycle Bin for 30 days',
      'zh-TW': '這些筆記將在“回收站”中保留 30 天',
    },
    confirm: { zh: '删除', en: 'Delete', 'zh-TW': '刪除' },
    cancel: { zh: '取消', en: 'Cancel', 'zh-TW': '取消' },

    deleteConfirm: { zh: '已删除笔记', en: 'Deleted memos', 'zh-TW': '已刪除筆記' },

    addTagSuccess: {
      zh: '已为 {count} 条笔记添加标签',
      en: 'Added {tagCount} tag(s) to {count} memo(s)',
      'zh-TW': '已為 {count} 條筆記添加標籤',
    },
    addTagError: { zh: '添加标签失败', en: 'Failed to add tags', 'zh-TW': '添加標籤失敗' },

    addTagDialog: {
      title: { zh: '选择标签', en: 'Select Tags', 'zh-TW': '選擇標籤' },
      search: { zh: '搜索标签', en: 'Search Tags', 'zh-TW': '搜索標籤' },
      noTag: { zh: '没有找到标签', en: 'No tag found', 'zh-TW': '沒有找到標籤' },
      expand: { zh: '展开 {tag}', en: 'Show what is below {tag}', 'zh-TW': '展開 {tag}' },
      confirm: { zh: '添加', en: 'Confirm', 'zh-TW': '添加' },
      askTitle: { zh: '要批量添加标签吗？', en: 'Add tags to all of them?', 'zh-TW': '要批量添加標籤嗎？' },
      ask: {
        zh: '将为选中的 {count} 条笔记各添加 {tagCount} 个标签',
        en: 'Each of the {count} selected memos gets {tagCount} tag(s)',
        'zh-TW': '將為選中的 {count} 條筆記各添加 {tagCount} 個標籤',
      },
    },
  },
})
