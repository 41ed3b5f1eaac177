/*
 * Builds the instructions for connecting kovra to a range of AI programs, in three languages.
 * Small functions take a program's name and return texts or whole groups of steps, and the apps
 * table spreads these groups into its entries and adds what is particular to each. Two kinds of
 * slot are in play: ${name} and ${site} are filled while the module loads, whereas {site} and
 * {url} in ordinary quotes stay in the text for whoever displays it. The helpers are constants
 * called during loading, so they must stay above the table that uses them.
 */
import { defineTexts, type Text } from './define'

/**
 * For names written alike in all languages: everywhere('Cursor') gives "Cursor" three times. A
 * name that has a Chinese form, such as the one in the doubao entry, has to be spelled out per
 * language instead.
 */
const everywhere = (name: string): Text => ({ zh: name, en: name, 'zh-TW': name })

/**
 * The closing step shared by the store, connector and message routes. They all refer to this one
 * object, so a change of wording here reaches every entry that does not set its own step3.
 */
const authorize: Text = {
  zh: '按提示登录 kovra 并授权',
  en: 'Sign in to kovra and authorize when prompted',
  'zh-TW': '依提示登入 kovra 並授權',
}

/**
 * The name goes unchanged into all three sentences: addIn('Claude') yields "Add it in Claude" in
 * English. That is why the doubao entry, whose name differs by language, writes its addTitle by
 * hand.
 */
const addIn = (name: string): Text => ({
  zh: `在 ${name} 中添加`,
  en: `Add it in ${name}`,
  'zh-TW': `在 ${name} 中加入`,
})

/** The last steps in a program that offers kovra by itself. */
const fromStore = {
  step2: { zh: '搜索 kovra，点击添加', en: 'Search for kovra and add it', 'zh-TW': '搜尋 kovra，點擊加入' },
  step3: authorize,
}

/** A program into whose settings the user pastes the server's address. */
const byConnector = (name: string, site: string) => ({
  name: everywhere(name),
  addTitle: addIn(name),
  step1: {
    zh: `打开 ${site} 的设置，找到连接器`,
    en: `Open the settings at ${site} and find the connectors`,
    'zh-TW': `開啟 ${site} 的設定，找到連接器`,
  },
  step2: {
    zh: '新建一个连接器，名称填 kovra，地址填刚才复制的服务地址',
    en: 'Add a connector, name it kovra, and paste the server URL',
    'zh-TW': '新增一個連接器，名稱填 kovra，位址填剛才複製的服務位址',
  },
  step3: authorize,
})

/** A program that connects itself when a message asks it to. */
const byMessage = (name: string) => ({
  name: everywhere(name),
  addTitle: { zh: `发给 ${name}`, en: `Send it to ${name}`, 'zh-TW': `傳給 ${name}` },
  step1: {
    zh: `在 ${name} 里开始一段新对话`,
    en: `Start a new conversation in ${name}`,
    'zh-TW': `在 ${name} 裡開始一段新對話`,
  },
  step2: {
    zh: '把刚才复制的那句话发出去',
    en: 'Send the message that you copied',
    'zh-TW': '把剛才複製的那句話傳出去',
  },
  step3: authorize,
})

/**
 * A notice for programs connected by sending a message, where step3 expects a link to authorize.
 * It tells the user what to do when no link appears, and is set per entry instead of in byMessage
 * because deepseek uses that route with a token.
 */
const mayOfferNoLink = (name: string): Text => ({
  zh: `如果 ${name} 没有给出授权链接，请在它的设置里手动添加。`,
  en: `If ${name} offers no link to authorize, add kovra in its settings instead.`,
  'zh-TW': `如果 ${name} 沒有給出授權連結，請在它的設定裡手動加入。`,
})

/**
 * Order matters inside an entry, since a later key replaces an earlier one. deepseek spreads
 * byMessage first and then sets step3, so the token file step wins over authorize; with the spread
 * last, the browser step would return. Not every entry has the same keys: cursor and cherry have
 * only name and desc, doubaowork only name, intro exists for deepseek alone and message for muse
 * alone. Code that goes through the table must therefore allow for absent texts. For workbuddy and
 * doubao, step1 still needs its {site} filled in.
 */
const apps = {
  workbuddy: {
    name: everywhere('WorkBuddy'),
    desc: { zh: '办公时随手查笔记', en: 'Look up memos at work', 'zh-TW': '辦公時隨手查筆記' },
    addTitle: addIn('WorkBuddy'),
    step1: {
      zh: '打开 WorkBuddy 的连接器页面 {site}',
      en: "Open WorkBuddy's connectors page {site}",
      'zh-TW': '開啟 WorkBuddy 的連接器頁面 {site}',
    },
    ...fromStore,
  },
  doubao: {
    name: { zh: '豆包', en: 'Doubao', 'zh-TW': '豆包' },
    desc: { zh: '聊天时引用你的笔记', en: 'Bring memos into a chat', 'zh-TW': '聊天時引用你的筆記' },
    addTitle: { zh: '在豆包中添加', en: 'Add it in Doubao', 'zh-TW': '在豆包中加入' },
    step1: {
      zh: '打开豆包的插件商店 {site}',
      en: "Open Doubao's plugin store {site}",
      'zh-TW': '開啟豆包的外掛商店 {site}',
    },
    ...fromStore,
  },
  chatgpt: {
    ...byConnector('ChatGPT', 'chatgpt.com'),
    desc: { zh: '带着笔记一起思考', en: 'Think with your memos', 'zh-TW': '帶著筆記一起思考' },
    notice: {
      zh: '能否添加自定义连接器，取决于你的 ChatGPT 方案和设置。',
      en: 'Whether you can add connectors of your own depends on your ChatGPT plan and settings.',
      'zh-TW': '能否加入自訂連接器，取決於你的 ChatGPT 方案和設定。',
    },
  },
  claude: {
    ...byConnector('Claude', 'claude.ai'),
    desc: { zh: '读笔记，写长文', en: 'Turn memos into essays', 'zh-TW': '讀筆記，寫長文' },
  },
  grok: {
    ...byMessage('Grok'),
    desc: { zh: '一句话连上笔记', en: 'Connect in one message', 'zh-TW': '一句話連上筆記' },
    notice: mayOfferNoLink('Grok'),
  },
  muse: {
    ...byMessage('Muse'),
    desc: { zh: '让助手了解你的想法', en: 'Let it know your ideas', 'zh-TW': '讓助手了解你的想法' },
    notice: mayOfferNoLink('Muse'),
    message: {
      zh: '帮我用 OAuth 连接 kovra MCP：{url}',
      en: 'Connect kovra MCP for me via OAuth: {url}',
      'zh-TW': '幫我用 OAuth 連接 kovra MCP：{url}',
    },
  },
  deepseek: {
    ...byMessage('DeepSeek'),
    desc: { zh: '用 Token 连接笔记', en: 'Connect with a token', 'zh-TW': '用 Token 連接筆記' },
    intro: {
      zh: 'DeepSeek 通过 Token 连接 kovra，不经过浏览器授权。',
      en: 'DeepSeek connects to kovra with a token, without a login in the browser.',
      'zh-TW': 'DeepSeek 透過 Token 連接 kovra，不經過瀏覽器授權。',
    },
    step3: {
      zh: '它问起 Token 时，让它读取桌面的 kovra-token.txt',
      en: 'When it asks for a token, let it read kovra-token.txt on your desktop',
      'zh-TW': '它問起 Token 時，讓它讀取桌面的 kovra-token.txt',
    },
  },
  cursor: {
    name: everywhere('Cursor'),
    desc: { zh: '写代码时查阅笔记', en: 'Memos while you code', 'zh-TW': '寫程式時查閱筆記' },
  },
  cherry: {
    name: everywhere('Cherry Studio'),
    desc: { zh: '让各种模型读你的笔记', en: 'Memos for any model', 'zh-TW': '讓各種模型讀你的筆記' },
  },
  doubaowork: { name: { zh: '豆包工作', en: 'Doubao Work', 'zh-TW': '豆包工作' } },
}

/**
 * The shorthand { apps } makes the variable's name part of the path, as in
 * sheetPages.mcpClients.apps.grok.name, so renaming the constant moves all these texts. The
 * insight texts also sit under 'components' and sheetPages, but use other keys than mcpClients.
 */
export default defineTexts('components', { sheetPages: { mcpClients: { apps } } })
