import { defineTexts } from './define'

/** What can be asked of the agent: its tutorial, its skills and the play wall. */
export default defineTexts('agentWeixinPage', {
  skills: {
    tab: { zh: '技能', en: 'Skills', 'zh-TW': '技能' },
    introTitle: { zh: '一句口令，一个技能', en: 'One phrase, one skill', 'zh-TW': '一句口令，一個技能' },
    intro: {
      zh: '复制口令发给它，它就从你的笔记里动手。',
      en: 'Copy a phrase and send it, and it sets to work on your memos.',
      'zh-TW': '複製口令傳給它，它就從你的筆記裡動手。',
    },
    copyButton: { zh: '复制', en: 'Copy', 'zh-TW': '複製' },
    copyButtonCopied: { zh: '已复制', en: 'Copied', 'zh-TW': '已複製' },
    copyFailed: {
      zh: '复制失败，请再试一次。',
      en: 'Copy failed. Try again.',
      'zh-TW': '複製失敗，請再試一次。',
    },
  },
  playWall: {
    tab: { zh: '玩法', en: 'Play', 'zh-TW': '玩法' },
    introTitle: { zh: '不知道聊什么？', en: 'Not sure what to ask?', 'zh-TW': '不知道聊什麼？' },
    intro: {
      zh: '挑一句现成的，改成你自己的话也行。',
      en: 'Pick a ready-made prompt, or put it in your own words.',
      'zh-TW': '挑一句現成的，改成你自己的話也行。',
    },
    copyButton: { zh: '复制', en: 'Copy', 'zh-TW': '複製' },
    copyButtonCopied: { zh: '已复制', en: 'Copied', 'zh-TW': '已複製' },
    copyFailed: {
      zh: '复制失败，请长按文字复制。',
      en: 'Copy failed. Press and hold the prompt to copy it.',
      'zh-TW': '複製失敗，請長按文字複製。',
    },
  },
  tutorial: {
    tab: { zh: '教程', en: 'Guide', 'zh-TW': '教學' },
    tabsLabel: { zh: 'Agent 功能', en: 'Agent features', 'zh-TW': 'Agent 功能' },
    introTitle: { zh: '一分钟认识 Agent', en: 'Meet the Agent in a minute', 'zh-TW': '一分鐘認識 Agent' },
    intro: {
      zh: '它读过你的笔记，所以不必从头介绍自己。',
      en: 'It has read your memos, so there is no need to introduce yourself.',
      'zh-TW': '它讀過你的筆記，所以不必從頭介紹自己。',
    },
    fullGuide: {
      zh: '不会用？请给我们留言',
      en: 'Need help? Leave us a message',
      'zh-TW': '不會用？請給我們留言',
    },
    items: {
      what: {
        question: { zh: 'Agent 是什么？', en: 'What is the Agent?', 'zh-TW': 'Agent 是什麼？' },
        answer: {
          zh: '一个能翻你笔记的对话伙伴。它帮你找回写过的东西，把相隔很远的想法放到一起，也能按时来提醒你。',
          en: 'A partner in conversation that can look through your memos. It finds what you once wrote, puts distant thoughts side by side, and reminds you on time.',
          'zh-TW':
            '一個能翻你筆記的對話夥伴。它幫你找回寫過的東西，把相隔很遠的想法放到一起，也能按時來提醒你。',
        },
      },
      start: {
        question: { zh: '怎么开始？', en: 'How do I start?', 'zh-TW': '怎麼開始？' },
        answer: {
          zh: '点「开始对话」，像平时聊天那样说话就行。绑定微信后，也可以在微信里找它。',
          en: 'Choose "Start conversation" and talk as you would to anybody. Once WeChat is connected, you can reach it there too.',
          'zh-TW': '點「開始對話」，像平時聊天那樣說話就行。綁定微信後，也可以在微信裡找它。',
        },
      },
      points: {
        question: { zh: '点数是怎么算的？', en: 'How do points work?', 'zh-TW': '點數是怎麼算的？' },
        answer: {
          zh: '每次回答都会用掉一些点数，要读的笔记越多，用得越多。额度每天 0 点恢复；显示「无限量」时不必在意。',
          en: 'Each answer uses some points, and more when it has many memos to read. They are restored at midnight. Where you see "Unlimited", you need not count.',
          'zh-TW':
            '每次回答都會用掉一些點數，要讀的筆記越多，用得越多。額度每天 0 點恢復；顯示「無限量」時不必在意。',
        },
      },
      firstMessage: {
        question: { zh: '第一句说什么好？', en: 'What should I say first?', 'zh-TW': '第一句說什麼好？' },
        answer: {
          zh: '从最近放不下的一件事问起，比如「我写过哪些关于睡眠的笔记？」问得越具体，找得越准。',
          en: 'Begin with what has been on your mind, such as "What did I write about sleep?" The more specific you are, the better it finds.',
          'zh-TW': '從最近放不下的一件事問起，比如「我寫過哪些關於睡眠的筆記？」問得越具體，找得越準。',
        },
      },
      identity: {
        question: { zh: '能给它起名字吗？', en: 'Can I give it a name?', 'zh-TW': '能給它取名字嗎？' },
        answer: {
          zh: '可以。对它说「以后叫你小满」，它就记住了。想换，再说一次就好。',
          en: 'Yes. Say "I will call you Nova" and it remembers. To change it, just say so again.',
          'zh-TW': '可以。對它說「以後叫你小滿」，它就記住了。想換，再說一次就好。',
        },
      },
      skillsAndReminders: {
        question: {
          zh: '技能和提醒有什么不同？',
          en: 'How do skills and reminders differ?',
          'zh-TW': '技能和提醒有什麼不同？',
        },
        answer: {
          zh: '技能是你去找它：发一句口令，它马上做。提醒是它来找你：定好时间，结果会出现在收件箱里。',
          en: 'With a skill you go to it: send a phrase and it acts at once. With a reminder it comes to you: set a time, and the result arrives in your inbox.',
          'zh-TW': '技能是你去找它：傳一句口令，它馬上做。提醒是它來找你：定好時間，結果會出現在收件匣裡。',
        },
      },
      commands: {
        question: { zh: '有要记的指令吗？', en: 'Are there commands to learn?', 'zh-TW': '有要記的指令嗎？' },
        answer: {
          zh: '没有。「每天 21:00 提醒我写日记」这样的话它就听得懂。想让它读某条笔记，在输入框里打 @ 选中即可。',
          en: 'No. It understands sentences like "Remind me daily at 21:00 to write". To have it read a certain memo, type @ in the message and pick it.',
          'zh-TW':
            '沒有。「每天 21:00 提醒我寫日記」這樣的話它就聽得懂。想讓它讀某則筆記，在輸入框裡打 @ 選取即可。',
        },
      },
      memory: {
        question: { zh: '它会记住我吗？', en: 'Does it remember me?', 'zh-TW': '它會記住我嗎？' },
        answer: {
          zh: '它对你的了解来自你的笔记和你们的对话。对话可以随时删除，AI 功能也可以在设置里整个关掉。',
          en: 'What it knows of you comes from your memos and your conversations. You can delete a conversation at any time, and switch all AI off in the settings.',
          'zh-TW': '它對你的了解來自你的筆記和你們的對話。對話可以隨時刪除，AI 功能也可以在設定裡整個關掉。',
        },
      },
      limits: {
        question: { zh: '它做不到什么？', en: 'What can it not do?', 'zh-TW': '它做不到什麼？' },
        answer: {
          zh: '它不能删除你的笔记，不会擅自打开提醒，也可能说错。重要的事，请点开它引用的笔记核对。',
          en: 'It cannot delete your memos, it switches on no reminder unasked, and it can be wrong. For anything important, open the memos that it quotes.',
          'zh-TW': '它不能刪除你的筆記，不會擅自開啟提醒，也可能說錯。重要的事，請點開它引用的筆記核對。',
        },
      },
    },
  },
})
