/*
 * Holds the Chinese, English and Traditional Chinese wording for choosing a perspective, editing
 * it, limiting it by date and tags, and looking back at past insights. It is plain data: one
 * nested object goes to defineTexts under 'components', and a text is addressed by the keys
 * leading down to it. Each leaf carries the same three language keys, so a new text needs all
 * three. Words in braces, such as {n} or {title}, are slots for values known only at display time,
 * and their names must be the same in the three languages.
 */
import { defineTexts } from './define'

/**
 * The name 'components' and the key sheetPages are also used for the MCP client texts, so keys
 * under sheetPages must differ between the two. In greeting, start and long_absence stand alone,
 * while the other five need {n}: memo_this_month with 12 reads "You wrote 12 this month". cardMenu
 * brings its own quotation marks, so pass the bare title. Under settings, setting.dateRange and
 * setting.tagRange are single labels, whereas the sibling dateRange and tagRange are groups of
 * choices; more and back there are not ranges. The 20 in prompt_tips is wording only and enforces
 * nothing.
 */
export default defineTexts('components', {
  sheetPages: {
    insight: {
      home: {
        addCustomCard: { zh: '添加自定义视角', en: 'Add custom perspective', 'zh-TW': '新增自訂視角' },
        addCustom: { zh: '添加自定义视角', en: 'Add custom perspective', 'zh-TW': '新增自訂視角' },
        close: { zh: '关闭', en: 'Close', 'zh-TW': '關閉' },
        unreadBubble: {
          zh: '你有 {n} 份待查看的洞察',
          en: 'You have {n} insights waiting',
          'zh-TW': '你有 {n} 份待查看的洞察',
        },
        recentTip: {
          zh: '最近用过的视角在这里',
          en: 'Perspectives you used recently are here',
          'zh-TW': '最近用過的視角在這裡',
        },
        generatingTitle: { zh: '洞察正在生成中', en: 'Insight is generating', 'zh-TW': '洞察正在生成中' },
        generatingContent: {
          zh: '生成完成后可在历史洞察中查看结果',
          en: 'You can view the result in history when it finishes',
          'zh-TW': '生成完成後可在歷史洞察中查看結果',
        },
        generatingConfirm: { zh: '返回', en: 'Go back', 'zh-TW': '返回' },
        generatingCancel: { zh: '继续等待', en: 'Keep waiting', 'zh-TW': '繼續等待' },
        greeting: {
          start: {
            zh: '选择任意视角，开始洞察',
            en: 'Pick any perspective to start',
            'zh-TW': '選擇任意視角，開始洞察',
          },
          long_absence: {
            zh: '好久不见，回头看看自己',
            en: 'Long time no see — take a look back',
            'zh-TW': '好久不見，回頭看看自己',
          },
          memo_total: {
            zh: '{n} 条笔记，等你回头看',
            en: '{n} memos waiting for you',
            'zh-TW': '{n} 條筆記，等你回頭看',
          },
          memo_since_insight: {
            zh: '上次洞察后，你又记了 {n} 条',
            en: 'You wrote {n} more since last insight',
            'zh-TW': '上次洞察後，你又記了 {n} 條',
          },
          memo_this_month: {
            zh: '这个月你已经记了 {n} 条',
            en: 'You wrote {n} this month',
            'zh-TW': '這個月你已經記了 {n} 條',
          },
          days_since_insight: {
            zh: '距离上次洞察，已经过去 {n} 天',
            en: '{n} days since your last insight',
            'zh-TW': '距離上次洞察，已經過去 {n} 天',
          },
          insight_count: {
            zh: '你已经洞察过 {n} 次',
            en: 'You have run insights {n} times',
            'zh-TW': '你已經洞察過 {n} 次',
          },
        },
        categories: { zh: '视角分类', en: 'Categories of perspectives', 'zh-TW': '視角分類' },
        cardMenu: { zh: '设置「{title}」', en: 'Settings of “{title}”', 'zh-TW': '設定「{title}」' },
        replay: { zh: '重播动画', en: 'Play the animation again', 'zh-TW': '重播動畫' },
        loadFailed: {
          zh: '视角加载失败',
          en: 'The perspectives could not be loaded',
          'zh-TW': '視角載入失敗',
        },
      },
      rightButton2: { zh: '历史洞察', en: 'Historical Insight', 'zh-TW': '歷史洞察' },
      perspective: {
        startWithCount: {
          zh: '开始洞察 · {n} 条笔记',
          en: 'Start insight · {n} memos',
          'zh-TW': '開始洞察 · {n} 條筆記',
        },
        notEnough: {
          zh: '符合条件的笔记数量不足',
          en: 'Not enough matching memos',
          'zh-TW': '符合條件的筆記數量不足',
        },
        saveTemplate: { zh: '保存视角', en: 'Save perspective', 'zh-TW': '儲存視角' },
        titleLabel: { zh: '标题', en: 'Title', 'zh-TW': '標題' },
        namePlaceholder: { zh: '输入名称', en: 'Enter a name', 'zh-TW': '輸入名稱' },
        descLabel: { zh: '描述', en: 'Description', 'zh-TW': '描述' },
        descPlaceholder: { zh: '简单描述用途', en: 'Short description', 'zh-TW': '簡單描述用途' },
        clear: { zh: '清空', en: 'Clear', 'zh-TW': '清空' },
        promptLabel: { zh: '提示词', en: 'Prompt', 'zh-TW': '提示詞' },
        promptPlaceholder: {
          zh: '描述你希望 AI 如何分析笔记，例如：帮我总结这段时间的收获与待办',
          en: 'Describe how AI should analyze your memos, e.g. summarize takeaways and todos',
          'zh-TW': '描述你希望 AI 如何分析筆記，例如：幫我總結這段時間的收穫與待辦',
        },
        delete: { zh: '删除视角', en: 'Delete perspective', 'zh-TW': '刪除視角' },
        customTitle: { zh: '自定义视角', en: 'Custom perspective', 'zh-TW': '自訂視角' },
        settingsTitle: { zh: '视角设置', en: 'Perspective settings', 'zh-TW': '視角設定' },
        deleteContent: { zh: '删除后无法恢复', en: 'This cannot be undone', 'zh-TW': '刪除後無法恢復' },
        deleteTitle: {
          zh: '删除这个自定义视角？',
          en: 'Delete this custom perspective?',
          'zh-TW': '刪除這個自訂視角？',
        },
        saveOnly: { zh: '保存', en: 'Save', 'zh-TW': '儲存' },
        newerVersion: {
          zh: '你的修改还没保存，而这个视角在别处已有新版本。',
          en: 'This perspective was changed elsewhere since your edit, which is not saved yet.',
          'zh-TW': '你的修改還沒儲存，而這個視角在別處已有新版本。',
        },
        deleteConfirm: { zh: '删除', en: 'Delete', 'zh-TW': '刪除' },
      },
      settings: {
        setting: {
          startDate: { zh: '开始日期', en: 'Start date', 'zh-TW': '開始日期' },
          startDatePlaceholder: { zh: '选择开始日期', en: 'Select a start date', 'zh-TW': '選擇開始日期' },
          endDate: { zh: '结束日期', en: 'End date', 'zh-TW': '結束日期' },
          endDatePlaceholder: { zh: '选择结束日期', en: 'Select an end date', 'zh-TW': '選擇結束日期' },
          cotainTags: { zh: '指定标签', en: 'Specify tags', 'zh-TW': '指定標籤' },
          notContainTags: { zh: '排除标签', en: 'Exclude tags', 'zh-TW': '排除標籤' },
          containTagsPlaceholder: { zh: '无', en: 'None', 'zh-TW': '無' },
          containTagsCount: { zh: '{count} 个标签', en: '{count} tags', 'zh-TW': '{count} 個標籤' },
          dateRange: { zh: '日期范围', en: 'Date range', 'zh-TW': '日期範圍' },
          tagRange: { zh: '标签范围', en: 'Tag range', 'zh-TW': '標籤範圍' },
        },
        dateRange: {
          more: { zh: '更多', en: 'More', 'zh-TW': '更多' },
          back: { zh: '返回', en: 'Back', 'zh-TW': '返回' },
          today: { zh: '今天', en: 'Today', 'zh-TW': '今天' },
          this_week: { zh: '本周', en: 'This week', 'zh-TW': '本週' },
          this_month: { zh: '本月', en: 'This month', 'zh-TW': '本月' },
          recent_7_days: { zh: '最近 7 天', en: 'Last 7 days', 'zh-TW': '最近 7 天' },
          recent_30_days: { zh: '最近 30 天', en: 'Last 30 days', 'zh-TW': '最近 30 天' },
          all: { zh: '全部时间', en: 'All time', 'zh-TW': '全部時間' },
          custom: { zh: '自定义', en: 'Custom', 'zh-TW': '自訂' },
          yesterday: { zh: '昨天', en: 'Yesterday', 'zh-TW': '昨天' },
          last_week: { zh: '上周', en: 'Last week', 'zh-TW': '上週' },
          last_month: { zh: '上个月', en: 'Last month', 'zh-TW': '上個月' },
        },
        tagRange: {
          all: { zh: '全部标签', en: 'All tags', 'zh-TW': '全部標籤' },
          include: { zh: '包含指定标签', en: 'With certain tags', 'zh-TW': '包含指定標籤' },
          exclude: { zh: '排除指定标签', en: 'Without certain tags', 'zh-TW': '排除指定標籤' },
        },
      },
      filterTags: {
        title: { zh: '指定标签({count})', en: 'Specify tags ({count})', 'zh-TW': '指定標籤({count})' },
      },
      templateInfo: {
        footer: { zh: '选择视角', en: 'Select perspective', 'zh-TW': '選擇視角' },
      },
      tagFilter: {
        searchInput: {
          placeholder: { zh: '搜索标签', en: 'Search Tags', 'zh-TW': '搜尋標籤' },
        },
        empty: { zh: '没有找到标签', en: 'No tags found', 'zh-TW': '沒有找到標籤' },
        expand: { zh: '展开 {name}', en: 'Expand {name}', 'zh-TW': '展開 {name}' },
        collapse: { zh: '收起 {name}', en: 'Collapse {name}', 'zh-TW': '收起 {name}' },
      },
    },
    insightTemplateInfo: {
      add: {
        input: {
          placeholder: { zh: '输入名称', en: 'Name', 'zh-TW': '輸入名稱' },
        },
        description: {
          placeholder: { zh: '简单描述用途', en: 'Enter description', 'zh-TW': '簡單描述用途' },
        },
        prompt: {
          placeholder: {
            zh: '描述你希望 AI 如何分析笔记，例如：\n请帮我总结本周完成的重要工作\n提炼出 3-5 个关键成果\n列出遇到的主要问题\n给出下周的行动建议\n格式：使用清晰的分段和要点',
            en: 'Enter prompt word',
            'zh-TW':
              '描述你希望 AI 如何分析筆記，例如：\n請幫我總結本週完成的重要工作\n提煉出 3-5 個關鍵成果\n列出遇到的主要問題\n給出下週的行動建議\n格式：使用清晰的分段和要點',
          },
        },
        footer: { zh: '创建', en: 'Create', 'zh-TW': '建立' },
      },
      description: { zh: '描述', en: 'Describe', 'zh-TW': '描述' },
      prompt: { zh: '提示词', en: 'Prompt', 'zh-TW': '提示詞' },
      title: { zh: '创建洞察视角', en: 'Create insights', 'zh-TW': '建立洞察視角' },
      name: { zh: '作者', en: 'Author', 'zh-TW': '作者' },
      edit: {
        title: { zh: '编辑洞察视角', en: 'Editorial Insights', 'zh-TW': '編輯洞察視角' },
        footer: { zh: '保存', en: 'Save', 'zh-TW': '儲存' },
      },
      prompt_tips: { zh: '至少 20 个字', en: 'At least 20 words', 'zh-TW': '至少 20 個字' },
    },
    insightHistory: {
      title: { zh: '历史洞察', en: 'Insight History', 'zh-TW': '歷史洞察' },
    },
  },
})
