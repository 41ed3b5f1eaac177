import { defineTexts } from './define'

export default defineTexts('components', {
  sheetPages: {
    mcpClients: {
      apps: {
        workbuddy: {
          name: { zh: 'WorkBuddy', en: 'WorkBuddy', 'zh-TW': 'WorkBuddy' },
          desc: {
            zh: '办公时随手查笔记',
            en: 'Look up your memos while you work',
            'zh-TW': '辦公時隨手查筆記',
          },
          addTitle: { zh: '在 WorkBuddy 中添加', en: 'Add it in WorkBuddy', 'zh-TW': '在 WorkBuddy 中加入' },
          step1: {
            zh: '打开 WorkBuddy 的连接器页面 {site}',
            en: "Open WorkBuddy's connectors page {site}",
            'zh-TW': '開啟 WorkBuddy 的連接器頁面 {site}',
          },
          step2: {
            zh: '搜索 kovra，点击添加',
            en: 'Search for kovra and add it',
            'zh-TW': '搜尋 kovra，點擊加入',
          },
          step3: {
            zh: '按提示登录 kovra 并授权',
            en: 'Sign in to kovra and authorize when prompted',
            'zh-TW': '依提示登入 kovra 並授權',
          },
        },
        doubao: {
          name: { zh: '豆包', en: 'Doubao', 'zh-TW': '豆包' },
          desc: {
            zh: '聊天时引用你的笔记',
            en: 'Bring your memos into a chat',
            'zh-TW': '聊天時引用你的筆記',
          },
          addTitle: { zh: '在豆包中添加', en: 'Add it in Doubao', 'zh-TW': '在豆包中加入' },
          step1: {
            zh: '打开豆包的插件商店 {site}',
            en: "Open Doubao's plugin store {site}",
            'zh-TW': '開啟豆包的外掛商店 {site}',
          },
          step2: {
            zh: '搜索 kovra，点击添加',
            en: 'Search for kovra and add it',
            'zh-TW': '搜尋 kovra，點擊加入',
          },
          step3: {
            zh: '按提示登录 kovra 并授权',
            en: 'Sign in to kovra and authorize when prompted',
            'zh-TW': '依提示登入 kovra 並授權',
          },
        },
        chatgpt: {
          name: { zh: 'ChatGPT', en: 'ChatGPT', 'zh-TW': 'ChatGPT' },
          desc: { zh: '带着笔记一起思考', en: 'Think with your memos at hand', 'zh-TW': '帶著筆記一起思考' },
          addTitle: { zh: '在 ChatGPT 中添加', en: 'Add it in ChatGPT', 'zh-TW': '在 ChatGPT 中加入' },
          step1: {
            zh: '打开 chatgpt.com 的设置，找到连接器',
            en: 'Open the settings at chatgpt.com and find the connectors',
            'zh-TW': '開啟 chatgpt.com 的設定，找到連接器',
          },
          step2: {
            zh: '新建一个连接器，名称填 kovra，地址填刚才复制的服务地址',
            en: 'Add a connector, name it kovra, and paste the server URL',
            'zh-TW': '新增一個連接器，名稱填 kovra，位址填剛才複製的服務位址',
          },
          step3: {
            zh: '按提示登录 kovra 并授权',
            en: 'Sign in to kovra and authorize when prompted',
            'zh-TW': '依提示登入 kovra 並授權',
          },
          notice: {
            zh: '能否添加自定义连接器，取决于你的 ChatGPT 方案和设置。',
            en: 'Whether you can add connectors of your own depends on your ChatGPT plan and settings.',
            'zh-TW': '能否加入自訂連接器，取決於你的 ChatGPT 方案和設定。',
          },
        },
        claude: {
          name: { zh: 'Claude', en: 'Claude', 'zh-TW': 'Claude' },
          desc: { zh: '读笔记，写长文', en: 'Turn memos into longer writing', 'zh-TW': '讀筆記，寫長文' },
          addTitle: { zh: '在 Claude 中添加', en: 'Add it in Claude', 'zh-TW': '在 Claude 中加入' },
          step1: {
            zh: '打开 claude.ai 的设置，找到连接器',
            en: 'Open the settings at claude.ai and find the connectors',
            'zh-TW': '開啟 claude.ai 的設定，找到連接器',
          },
          step2: {
            zh: '新建一个连接器，名称填 kovra，地址填刚才复制的服务地址',
            en: 'Add a connector, name it kovra, and paste the server URL',
            'zh-TW': '新增一個連接器，名稱填 kovra，位址填剛才複製的服務位址',
          },
          step3: {
            zh: '按提示登录 kovra 并授权',
            en: 'Sign in to kovra and authorize when prompted',
            'zh-TW': '依提示登入 kovra 並授權',
          },
        },
        grok: {
          name: { zh: 'Grok', en: 'Grok', 'zh-TW': 'Grok' },
          desc: { zh: '一句话连上笔记', en: 'Connect with one message', 'zh-TW': '一句話連上筆記' },
          addTitle: { zh: '发给 Grok', en: 'Send it to Grok', 'zh-TW': '傳給 Grok' },
          step1: {
            zh: '在 Grok 里开始一段新对话',
            en: 'Start a new conversation in Grok',
            'zh-TW': '在 Grok 裡開始一段新對話',
          },
          step2: {
            zh: '把刚才复制的那句话发出去',
            en: 'Send the message that you copied',
            'zh-TW': '把剛才複製的那句話傳出去',
          },
          step3: {
            zh: '按提示登录 kovra 并授权',
            en: 'Sign in to kovra and authorize when prompted',
            'zh-TW': '依提示登入 kovra 並授權',
          },
          notice: {
            zh: '如果 Grok 没有给出授权链接，请在它的设置里手动添加。',
            en: 'If Grok offers no link to authorize, add kovra in its settings instead.',
            'zh-TW': '如果 Grok 沒有給出授權連結，請在它的設定裡手動加入。',
          },
        },
        muse: {
          name: { zh: 'Muse', en: 'Muse', 'zh-TW': 'Muse' },
          desc: {
            zh: '让助手了解你的想法',
            en: 'Let your assistant know your thoughts',
            'zh-TW': '讓助手了解你的想法',
          },
          addTitle: { zh: '发给 Muse', en: 'Send it to Muse', 'zh-TW': '傳給 Muse' },
          step1: {
            zh: '在 Muse 里开始一段新对话',
            en: 'Start a new conversation in Muse',
            'zh-TW': '在 Muse 裡開始一段新對話',
          },
          step2: {
            zh: '把刚才复制的那句话发出去',
            en: 'Send the message that you copied',
            'zh-TW': '把剛才複製的那句話傳出去',
          },
          step3: {
            zh: '按提示登录 kovra 并授权',
            en: 'Sign in to kovra and authorize when prompted',
            'zh-TW': '依提示登入 kovra 並授權',
          },
          notice: {
            zh: '如果 Muse 没有给出授权链接，请在它的设置里手动添加。',
            en: 'If Muse offers no link to authorize, add kovra in its settings instead.',
            'zh-TW': '如果 Muse 沒有給出授權連結，請在它的設定裡手動加入。',
          },
          message: {
            zh: '帮我用 OAuth 连接 kovra MCP：{url}',
            en: 'Connect kovra MCP for me via OAuth: {url}',
            'zh-TW': '幫我用 OAuth 連接 kovra MCP：{url}',
          },
        },
        deepseek: {
          name: { zh: 'DeepSeek', en: 'DeepSeek', 'zh-TW': 'DeepSeek' },
          desc: { zh: '用 Token 连接笔记', en: 'Connect with a token', 'zh-TW': '用 Token 連接筆記' },
          addTitle: { zh: '发给 DeepSeek', en: 'Send it to DeepSeek', 'zh-TW': '傳給 DeepSeek' },
          step1: {
            zh: '在 DeepSeek 里开始一段新对话',
            en: 'Start a new conversation in DeepSeek',
            'zh-TW': '在 DeepSeek 裡開始一段新對話',
          },
          step2: {
            zh: '把刚才复制的那句话发出去',
            en: 'Send the message that you copied',
            'zh-TW': '把剛才複製的那句話傳出去',
          },
          step3: {
            zh: '它问起 Token 时，让它读取桌面的 kovra-token.txt',
            en: 'When it asks for a token, let it read kovra-token.txt on your desktop',
            'zh-TW': '它問起 Token 時，讓它讀取桌面的 kovra-token.txt',
          },
          intro: {
            zh: 'DeepSeek 通过 Token 连接 kovra，不经过浏览器授权。',
            en: 'DeepSeek connects to kovra with a token, without a sign-in in the browser.',
            'zh-TW': 'DeepSeek 透過 Token 連接 kovra，不經過瀏覽器授權。',
          },
        },
        cursor: {
          name: { zh: 'Cursor', en: 'Cursor', 'zh-TW': 'Cursor' },
          desc: { zh: '写代码时查阅笔记', en: 'Read your memos while you code', 'zh-TW': '寫程式時查閱筆記' },
        },
        cherry: {
          name: { zh: 'Cherry Studio', en: 'Cherry Studio', 'zh-TW': 'Cherry Studio' },
          desc: {
            zh: '让各种模型读你的笔记',
            en: 'Let any model read your memos',
            'zh-TW': '讓各種模型讀你的筆記',
          },
        },
        doubaowork: {
          name: { zh: '豆包工作', en: 'Doubao Work', 'zh-TW': '豆包工作' },
        },
      },
    },
  },
})
