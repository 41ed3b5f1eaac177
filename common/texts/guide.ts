/*
 * Provides the text of a guide to writing quickly with the phone app. It opens with the reason for
 * the guide, the end of writing through the WeChat service account, then names two tabs, iPhone
 * and Android, and goes through ways to start a memo and to work with memos later. Each section
 * has a title and content. Those that need setting up add `method`, a lead-in line, and `steps`,
 * while some others add `link`, the label for further reading. `noApp` is the wording for a
 * service that offers no phone app.
 */
import { defineTexts } from './define'

/**
 * Each `steps` text is a single string with one step per line: in `lockScreen`, two newlines make
 * three steps. Keep the number of lines equal across the languages when editing. `more.content` is
 * also split by newlines, but its last line is a plain sentence after three bullets.
 * `androidHomeScreen` shares its title and content with `homeScreen` and differs in the steps,
 * which begin in the app's settings, so a change to the shared wording belongs in both. The
 * English `see` ends in a space because a link label is to follow; the Chinese full-width colon
 * brings its own spacing.
 */
export default defineTexts('guide', {
  title: {
    zh: 'kovra App 快速记录指南',
    en: 'Quick ways to write with the kovra app',
    'zh-TW': 'kovra App 快速記錄指南',
  },
  leaving: {
    zh: '通过微信服务号快速记录的入口即将下线。',
    en: 'Writing through the WeChat service account is going away.',
    'zh-TW': '透過微信服務號快速記錄的入口即將下線。',
  },
  faster: {
    zh: '这份指南介绍 App 里更快的记录方式。',
    en: 'This guide shows the faster ways that the app has.',
    'zh-TW': '這份指南介紹 App 裡更快的記錄方式。',
  },
  noApp: {
    zh: '你正在使用的服务没有提供手机 App。',
    en: 'The service that you use offers no phone app.',
    'zh-TW': '你正在使用的服務沒有提供手機 App。',
  },
  beyond: {
    zh: '除了记录，App 还能帮你整理笔记、更好地思考。',
    en: 'Beyond writing, the app helps you to sort your memos and to think better.',
    'zh-TW': '除了記錄，App 還能幫你整理筆記、更好地思考。',
  },
  tab1: { zh: 'iPhone', en: 'iPhone', 'zh-TW': 'iPhone' },
  tab2: { zh: '安卓手机', en: 'Android', 'zh-TW': '安卓手機' },
  see: { zh: '详细介绍请看这里：', en: 'Read more: ', 'zh-TW': '詳細介紹請看這裡：' },
  install: { zh: '安装 kovra App', en: 'Install the kovra app', 'zh-TW': '安裝 kovra App' },
  sections: {
    lockScreen: {
      title: {
        zh: '在锁屏界面上直接开始记录',
        en: 'Start from the lock screen',
        'zh-TW': '在鎖定畫面上直接開始記錄',
      },
      content: {
        zh: '把快速记录小组件放到锁屏上，点一下就能写。',
        en: 'Put the quick-record widget on the lock screen: one tap, and you write.',
        'zh-TW': '把快速記錄小工具放到鎖定畫面上，點一下就能寫。',
      },
      method: { zh: '添加方式：', en: 'How to add it:', 'zh-TW': '加入方式：' },
      steps: {
        zh: '长按锁屏，选择「自定」\n点击小组件区域\n选择 kovra 的快速记录',
        en: 'Hold the lock screen and choose “Customize”\nTap the area of the widgets\nChoose quick record under kovra',
        'zh-TW': '長按鎖定畫面，選擇「自訂」\n點一下小工具區域\n選擇 kovra 的快速記錄',
      },
    },
    homeScreen: {
      title: {
        zh: '在桌面上直接开始记录',
        en: 'Start from the home screen',
        'zh-TW': '在桌面上直接開始記錄',
      },
      content: {
        zh: '桌面小组件会直接打开输入框。',
        en: 'The widget opens the editor at once.',
        'zh-TW': '桌面小工具會直接開啟輸入框。',
      },
      method: { zh: '添加方式：', en: 'How to add it:', 'zh-TW': '加入方式：' },
      steps: {
        zh: '长按桌面空白处\n点击「+」并搜索 kovra\n添加新建笔记小组件',
        en: 'Hold an empty place of the home screen\nTap “+” and search for kovra\nAdd the widget for a new memo',
        'zh-TW': '長按桌面空白處\n點一下「+」並搜尋 kovra\n加入新增筆記小工具',
      },
    },
    atStart: {
      title: {
        zh: '启动 App 就开始记录',
        en: 'Write as soon as the app opens',
        'zh-TW': '啟動 App 就開始記錄',
      },
      content: {
        zh: '在 App 的设置里开启后，每次启动都会打开输入框。',
        en: 'A setting of the app opens the editor at every start.',
        'zh-TW': '在 App 的設定裡開啟後，每次啟動都會開啟輸入框。',
      },
    },
    share: {
      title: {
        zh: '从不同的地方快速分享内容到 kovra',
        en: 'Share to kovra from anywhere',
        'zh-TW': '從不同的地方快速分享內容到 kovra',
      },
      content: {
        zh: '在任何应用里选中文字或图片，点击「分享」，再选择 kovra。',
        en: 'In any app, select a text or an image, tap “Share” and choose kovra.',
        'zh-TW': '在任何應用程式裡選取文字或圖片，點一下「分享」，再選擇 kovra。',
      },
    },
    api: {
      title: {
        zh: '通过 API 同步内容到 kovra',
        en: 'Send to kovra by the API',
        'zh-TW': '透過 API 同步內容到 kovra',
      },
      content: {
        zh: '其他工具可以通过记录 API 把内容写成笔记。',
        en: 'Other tools can write memos through your API URL.',
        'zh-TW': '其他工具可以透過記錄 API 把內容寫成筆記。',
      },
      link: { zh: '扩展中心', en: 'Extensions', 'zh-TW': '擴充中心' },
    },
    androidHomeScreen: {
      title: {
        zh: '在桌面上直接开始记录',
        en: 'Start from the home screen',
        'zh-TW': '在桌面上直接開始記錄',
      },
      content: {
        zh: '桌面小组件会直接打开输入框。',
        en: 'The widget opens the editor at once.',
        'zh-TW': '桌面小工具會直接開啟輸入框。',
      },
      method: { zh: '添加方式：', en: 'How to add it:', 'zh-TW': '加入方式：' },
      steps: {
        zh: '打开 App 的设置\n进入小组件设置\n把新建笔记小组件添加到桌面',
        en: 'Open the settings of the app\nGo to the widgets\nAdd the widget for a new memo to the home screen',
        'zh-TW': '開啟 App 的設定\n進入小工具設定\n把新增筆記小工具加入桌面',
      },
    },
    floating: {
      title: {
        zh: '通过悬浮窗口来边看边记',
        en: 'Write beside what you read',
        'zh-TW': '透過懸浮視窗來邊看邊記',
      },
      content: {
        zh: '读长文时把 kovra 放进悬浮窗口，不用来回切换。',
        en: 'During a long read, keep kovra in a floating window.',
        'zh-TW': '讀長文時把 kovra 放進懸浮視窗，不用來回切換。',
      },
      method: {
        zh: '如何添加（以 OPPO 系统为例，其它手机系统类似）：',
        en: 'How to add it (on an OPPO phone; others are alike):',
        'zh-TW': '如何加入（以 OPPO 系統為例，其他手機系統類似）：',
      },
      steps: {
        zh: '在系统设置里开启智能侧边栏\n把 kovra 添加到侧边栏\n阅读时划出侧边栏，点击 kovra',
        en: 'Switch on the smart sidebar in the system’s settings\nAdd kovra to it\nWhile you read, slide it out and tap kovra',
        'zh-TW': '在系統設定裡開啟智慧側邊欄\n把 kovra 加入側邊欄\n閱讀時滑出側邊欄，點一下 kovra',
      },
    },
    controlCentre: {
      title: {
        zh: '从控制中心里随时开始记录',
        en: 'Start from the control center',
        'zh-TW': '從控制中心裡隨時開始記錄',
      },
      content: {
        zh: '无论在哪个应用里，下拉一下就能开始写。',
        en: 'Whichever app is open, pull down and begin.',
        'zh-TW': '無論在哪個應用程式裡，下拉一下就能開始寫。',
      },
      method: { zh: '如何添加：', en: 'How to add it:', 'zh-TW': '如何加入：' },
      steps: {
        zh: '下拉打开控制中心\n点击「编辑」\n把 kovra 拖到常用开关里',
        en: 'Pull the control center down\nTap “Edit”\nDrag kovra among your tiles',
        'zh-TW': '下拉開啟控制中心\n點一下「編輯」\n把 kovra 拖到常用開關裡',
      },
    },
    androidAtStart: {
      title: {
        zh: '启动 App 就打开输入框',
        en: 'Open the editor with the app',
        'zh-TW': '啟動 App 就開啟輸入框',
      },
      content: {
        zh: '在 App 的设置里开启后，每次启动都会打开输入框。',
        en: 'A setting of the app opens the editor at every start.',
        'zh-TW': '在 App 的設定裡開啟後，每次啟動都會開啟輸入框。',
      },
    },
    tags: {
      title: {
        zh: '通过多级标签来组织笔记',
        en: 'Sort memos with nested tags',
        'zh-TW': '透過多級標籤來組織筆記',
      },
      content: {
        zh: '写下 #读书/小说，结构就会随着记录自然长出来。',
        en: 'Write #books/novels, and an order grows as you write.',
        'zh-TW': '寫下 #讀書/小說，結構就會隨著記錄自然長出來。',
      },
      link: { zh: '多级标签', en: 'Nested tags', 'zh-TW': '多級標籤' },
    },
    review: {
      title: {
        zh: '通过「每日回顾」来唤醒记忆',
        en: 'Remember with the daily review',
        'zh-TW': '透過「每日回顧」來喚醒記憶',
      },
      content: {
        zh: '每天重新遇见几条过去的笔记。',
        en: 'Meet a few of your earlier memos again each day.',
        'zh-TW': '每天重新遇見幾則過去的筆記。',
      },
      link: { zh: '每日回顾', en: 'Daily review', 'zh-TW': '每日回顧' },
    },
    related: {
      title: {
        zh: '通过「相关笔记」来启发新视角',
        en: 'See anew with related memos',
        'zh-TW': '透過「相關筆記」來啟發新視角',
      },
      content: {
        zh: '从一条笔记出发，找到与它相近的想法。',
        en: 'From one memo, find the thoughts that are near it.',
        'zh-TW': '從一則筆記出發，找到與它相近的想法。',
      },
      link: { zh: '相关笔记', en: 'Related memos', 'zh-TW': '相關筆記' },
    },
    more: {
      title: { zh: '更多', en: 'More', 'zh-TW': '更多' },
      content: {
        zh: '• 离线模式\n• 密码锁\n• 高级搜索\n安装 App，亲自试试吧。',
        en: '• Offline mode\n• App lock\n• Advanced search\nInstall the app and try them.',
        'zh-TW': '• 離線模式\n• 密碼鎖\n• 進階搜尋\n安裝 App，親自試試吧。',
      },
    },
  },
})
