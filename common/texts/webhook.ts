/*
 * Words three groups of the pages section: saving memos from other tools through a personal API
 * URL, a guide in four steps to setting up shortcuts, and the outcome of copying an invitation
 * code. The first group explains the URL, shows an example, and warns that whoever knows the
 * address can save to the account, which is why resetting it has texts too. The guide builds on
 * the same API: copy it, add a shortcut, enter the API and tags there, then use it.
 */
import { defineTexts } from './define'

/**
 * tip2.none sends the reader to step 4, which is tip4, so renumbering the steps means changing
 * that sentence as well. In exampleText the asterisks and the # are part of the sample memo and
 * must survive translation, as must the address placeholder. The line breaks in tip1.text1 are in
 * the Chinese versions alone. In tip3, text1 is the instruction and text is the notice that the
 * feature is experimental. The daily limit of 100 memos is written out in each language, with no
 * placeholder to fill it.
 */
export default defineTexts('pages', {
  IncomingWebhook: {
    rate_limited: {
      zh: '每天通过 API 最多发布 100 条。',
      en: 'A maximum of 100 MEMOs can be recorded via the API every day.',
      'zh-TW': '每天透過 API 最多發布 100 則。',
    },
    segments: { zh: '连接', en: 'Connections', 'zh-TW': '連接' },
    introTitle: { zh: '通过 API 自动写入', en: 'Write memos through the API', 'zh-TW': '透過 API 自動寫入' },
    introDesc: {
      zh: '使用专属 API URL，从其他工具或服务自动保存内容到 kovra。',
      en: 'Let other tools and services save to kovra at an API URL of your own.',
      'zh-TW': '使用專屬 API URL，從其他工具或服務自動儲存內容到 kovra。',
    },
    loading: { zh: '加载中...', en: 'Loading...', 'zh-TW': '載入中...' },
    failed: {
      zh: '暂时无法读取 API URL。',
      en: 'The API URL could not be loaded.',
      'zh-TW': '暫時無法讀取 API URL。',
    },
    example: { zh: '开发示例', en: 'Example', 'zh-TW': '開發範例' },
    exampleText: {
      zh: '**加粗** #标签 {address}',
      en: '**Bold** #tag {address}',
      'zh-TW': '**粗體** #標籤 {address}',
    },
    markdownSee: {
      zh: '支持 Markdown 格式，详见',
      en: 'Markdown is supported. See the',
      'zh-TW': '支援 Markdown 格式，詳見',
    },
    documentation: { zh: 'API 文档', en: 'API documentation', 'zh-TW': 'API 文件' },
    notes: { zh: '注意事项', en: 'Please note', 'zh-TW': '注意事項' },
    keepSecret: {
      zh: '请注意不要泄露此 API URL。',
      en: 'Keep this API URL to yourself.',
      'zh-TW': '請注意不要洩露此 API URL。',
    },
    keepSecretWhy: {
      zh: '一旦被他人知晓，将可随意保存内容到你的 kovra。',
      en: 'Whoever knows it can save anything to your kovra.',
      'zh-TW': '一旦被他人知曉，將可隨意儲存內容到你的 kovra。',
    },
    reset: { zh: '重置 API URL', en: 'Reset API URL', 'zh-TW': '重設 API URL' },
    isReset: { zh: '已重置', en: 'The API URL was reset', 'zh-TW': '已重設' },
  },
  shortcuts: {
    title: { zh: 'kovra - 快捷指令', en: 'Shortcuts', 'zh-TW': 'kovra - 捷徑' },
    tip1: {
      title: { zh: '复制 API', en: 'Copy API', 'zh-TW': '複製 API' },
      text1: {
        zh: '以下快捷指令需要搭配 kovra API 使用，\n请先复制，之后在配置快捷指令时填写',
        en: 'Before you can use this shortcut, you must obtain the kovra API key. Please copy this key and then paste it into the shortcut configuration.',
        'zh-TW': '以下捷徑需要搭配 kovra API 使用，\n請先複製，之後在設定捷徑時填寫',
      },
      action: { zh: '复制', en: 'Copy', 'zh-TW': '複製' },
    },
    tip2: {
      none: {
        zh: '你正在使用的服务没有提供现成的快捷指令，可以按第 4 步自己创建。',
        en: 'The service that you use offers no ready-made shortcuts. Step 4 tells how to make your own.',
        'zh-TW': '你正在使用的服務沒有提供現成的捷徑，可以依第 4 步自行建立。',
      },
      title: { zh: '添加', en: 'Add', 'zh-TW': '加入' },
      text: {
        zh: '根据自己的日常使用，添加不同的快捷指令',
        en: 'Add different shortcuts based on your daily usage.',
        'zh-TW': '根據自己的日常使用，加入不同的捷徑',
      },
    },
    tip3: {
      title: { zh: '配置', en: 'Configure', 'zh-TW': '設定' },
      text1: {
        zh: '跟随快捷指令中的引导填写 API 和默认标签',
        en: 'Follow the prompts to enter your API and tags.',
        'zh-TW': '跟隨捷徑中的引導填寫 API 和預設標籤',
      },
      text: {
        zh: '本功能处于实验阶段，存在下线风险，请勿依赖',
        en: 'This feature is in the experimental stage and may be discontinued.',
        'zh-TW': '本功能處於實驗階段，存在下線風險，請勿依賴',
      },
    },
    tip4: {
      title: { zh: '日常使用', en: 'For everyday use', 'zh-TW': '日常使用' },
      linkText: { zh: '如何更高效的使用快捷指令？', en: 'How to use?', 'zh-TW': '如何更有效率地使用捷徑？' },
    },
  },
  Referral: {
    message: {
      copy_success: { zh: '已复制邀请码', en: 'Copied', 'zh-TW': '已複製邀請碼' },
      copy_fail: { zh: '复制失败', en: 'Copy failed', 'zh-TW': '複製失敗' },
    },
  },
})
