/*
 * Texts for the page where a user applies to test related memos. They follow the application from
 * the header button, through agreement to the privacy terms and a confirmation, to the notice of
 * being on the list. Three tabs with sample memos show what the feature is for. All of it sits
 * under 'pages' in the branch zivo.
 */
import { defineTexts } from './define'

/**
 * header.stressed repeats a word found in header.text in every language ('really' in English), so
 * rewording the sentence means keeping that word or changing both. The header also has one label
 * for each stage: btn before applying, inProgress while waiting, hasZivo once access is granted.
 * The comma that opens confirm.text continues the sentence begun by agree and privacy, so it isn't
 * a stray character. content and sample share the keys tab1 to tab3: under tab3, 'Look back', a
 * memo on running ten kilometres is paired with notes from half a year and a year ago.
 */
export default defineTexts('pages', {
  zivo: {
    home: { zh: '我的笔记', en: 'My memos', 'zh-TW': '我的筆記' },
    header: {
      title: { zh: '「相关笔记」', en: 'Related memos', 'zh-TW': '「相關筆記」' },
      text: {
        zh: '一直写下去，线索真的会慢慢清晰',
        en: 'Keep writing, and the threads really do become clear',
        'zh-TW': '一直寫下去，線索真的會慢慢清晰',
      },
      stressed: { zh: '真的', en: 'really', 'zh-TW': '真的' },
      btn: { zh: '立即申请测试', en: 'Apply for the test now', 'zh-TW': '立即申請測試' },
      hasZivo: { zh: '已获得权限', en: 'Access granted', 'zh-TW': '已獲得權限' },
      inProgress: { zh: '测试申请中', en: 'Application pending', 'zh-TW': '測試申請中' },
    },
    agree: { zh: '我已阅读并同意', en: 'I have read and agree to', 'zh-TW': '我已閱讀並同意' },
    privacy: { zh: '《用户隐私协议》', en: 'the privacy agreement', 'zh-TW': '《使用者隱私協議》' },
    confirm: {
      title: { zh: '确认申请', en: 'Confirm the application', 'zh-TW': '確認申請' },
      text: {
        zh: '，确认申请开通相关笔记',
        en: ', and apply for related memos',
        'zh-TW': '，確認申請開通相關筆記',
      },
      button: { zh: '继续申请', en: 'Continue', 'zh-TW': '繼續申請' },
    },
    success: {
      title: { zh: '你已加入候选名单', en: 'You are on the list', 'zh-TW': '你已加入候選名單' },
      text: {
        zh: '当权限开启后，我们会通过「站内消息」通知你',
        en: 'We will send you a message once you have access',
        'zh-TW': '當權限開啟後，我們會透過「站內訊息」通知你',
      },
      button: { zh: '确定', en: 'OK', 'zh-TW': '確定' },
    },
    content: {
      tab1: { zh: '激发创意', en: 'Spark ideas', 'zh-TW': '激發創意' },
      tab2: { zh: '整理归类', en: 'Organize', 'zh-TW': '整理歸類' },
      tab3: { zh: '深入回顾', en: 'Look back', 'zh-TW': '深入回顧' },
    },
    sample: {
      tab1: {
        memo: {
          zh: '散步的时候最容易想出好点子',
          en: 'My best ideas come on walks',
          'zh-TW': '散步的時候最容易想出好點子',
        },
        first: {
          zh: '放空不是偷懒，是给想法留位置',
          en: 'An idle mind makes room for ideas',
          'zh-TW': '放空不是偷懶，是給想法留位置',
        },
        second: {
          zh: '下次讨论试试边走边聊',
          en: 'Try the next meeting on foot',
          'zh-TW': '下次討論試試邊走邊聊',
        },
      },
      tab2: {
        memo: {
          zh: '手冲的水温低一点，咖啡更甜',
          en: 'Cooler water makes sweeter coffee',
          'zh-TW': '手沖的水溫低一點，咖啡更甜',
        },
        first: {
          zh: '浅烘的豆子要磨得细一些',
          en: 'Light roasts need a finer grind',
          'zh-TW': '淺焙的豆子要磨得細一些',
        },
        second: {
          zh: '街角那家店的豆子值得回购',
          en: 'The beans from the corner shop are worth it',
          'zh-TW': '街角那家店的豆子值得回購',
        },
      },
      tab3: {
        memo: {
          zh: '今天第一次跑完十公里',
          en: 'Ran ten kilometres for the first time',
          'zh-TW': '今天第一次跑完十公里',
        },
        first: {
          zh: '半年前：三公里就喘得不行',
          en: 'Half a year ago: out of breath after three',
          'zh-TW': '半年前：三公里就喘得不行',
        },
        second: {
          zh: '一年前：想养成跑步的习惯',
          en: 'A year ago: I want to start running',
          'zh-TW': '一年前：想養成跑步的習慣',
        },
      },
    },
  },
})
