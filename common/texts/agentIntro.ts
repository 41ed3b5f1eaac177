import { defineTexts } from './define'

/** The pages that introduce the agent. */
export default defineTexts('sidebar', {
  agent_weixin: { zh: 'AI Agent', en: 'AI Agent', 'zh-TW': 'AI Agent' },
  agent_weixin_intro: {
    headline: { zh: '和你的笔记聊聊天', en: 'Chat with your notes', 'zh-TW': '和你的筆記聊聊天' },
    cta: { zh: '立即体验', en: 'Try now', 'zh-TW': '立即體驗' },
    carousel: {
      pages_label: { zh: '介绍页', en: 'Intro pages', 'zh-TW': '介紹頁' },
      page_label: { zh: '第 {page} 页', en: 'Page {page}', 'zh-TW': '第 {page} 頁' },
      previous: { zh: '上一页', en: 'Previous page', 'zh-TW': '上一頁' },
      next: { zh: '下一页', en: 'Next page', 'zh-TW': '下一頁' },
      features: {
        chat: {
          title: { zh: '和「自己」对话', en: 'Talk with yourself', 'zh-TW': '和「自己」對話' },
          desc: {
            zh: '对你的了解，来自笔记和聊天',
            en: 'It knows you from notes and chats',
            'zh-TW': '對你的了解，來自筆記和聊天',
          },
        },
        remind: {
          title: { zh: '有事随时提醒', en: 'Remind you anytime', 'zh-TW': '有事隨時提醒' },
          desc: {
            zh: '有值得说的，就主动发微信给你',
            en: 'It WeChats you when something matters',
            'zh-TW': '有值得說的，就主動傳微信給你',
          },
        },
        expand: {
          title: { zh: '拓展认知边界', en: 'Expand your thinking', 'zh-TW': '拓展認知邊界' },
          desc: {
            zh: '从你的笔记中，延伸一条新知识',
            en: 'Grow new knowledge from your notes',
            'zh-TW': '從你的筆記中，延伸一則新知識',
          },
        },
        skills: {
          title: { zh: '超多技能 & 玩法', en: 'Many skills & plays', 'zh-TW': '超多技能 & 玩法' },
          desc: {
            zh: '持续更新中，想陪你做更多事',
            en: 'Keep updating, ready for more with you',
            'zh-TW': '持續更新中，想陪你做更多事',
          },
        },
      },
      pages: {
        chat: {
          headline_before: { zh: '和过去的', en: 'Talk with your past ', 'zh-TW': '和過去的' },
          headline_accent: { zh: '「自己」对话', en: '"self"', 'zh-TW': '「自己」對話' },
          voice: { zh: "5''", en: "5''", 'zh-TW': "5''" },
          user: {
            zh: '新项目一团糟，我可能不是这块料',
            en: 'The new project is a mess. Maybe I am not cut out for this.',
            'zh-TW': '新專案一團糟，我可能不是這塊料',
          },
          agent_1: {
            zh: '这句话，我好像在哪儿见过。',
            en: 'I have seen that sentence before.',
            'zh-TW': '這句話，我好像在哪裡見過。',
          },
          agent_2_intro: {
            zh: '去年这个时候，你写过：',
            en: 'A year ago you wrote:',
            'zh-TW': '去年這個時候，你寫過：',
          },
          agent_2_quote: {
            zh: '3 月 12 日：头三周天天想逃，第四周忽然就顺了。原来难的只是开头。',
            en: 'March 12: For three weeks I wanted to run. In the fourth it clicked. Only the start was hard.',
            'zh-TW': '3 月 12 日：頭三週天天想逃，第四週忽然就順了。原來難的只是開頭。',
          },
          agent_2_outro_1: {
            zh: '这一次，才第二周。',
            en: 'This time you are in week two.',
            'zh-TW': '這一次，才第二週。',
          },
          agent_2_outro_2: {
            zh: '要不要再给自己两周？',
            en: 'How about two more?',
            'zh-TW': '要不要再給自己兩週？',
          },
        },
        remind: {
          headline_accent: { zh: '「随时提醒」', en: '"Remind anytime"', 'zh-TW': '「隨時提醒」' },
          headline_after: { zh: '重要的事', en: ' of what matters', 'zh-TW': '重要的事' },
          user: {
            zh: '周六回家看我妈，帮我安排一下',
            en: 'I am visiting my mother on Saturday. Help me plan it.',
            'zh-TW': '週六回家看我媽，幫我安排一下',
          },
          agent_1: {
            zh: '好。周五晚上八点提醒你收拾行李，周六早上七点叫你出门。',
            en: 'Sure. I will remind you to pack on Friday at eight, and to leave on Saturday at seven.',
            'zh-TW': '好。週五晚上八點提醒你收拾行李，週六早上七點叫你出門。',
          },
          agent_2_1: { zh: '对了，还有一件事。', en: 'One more thing.', 'zh-TW': '對了，還有一件事。' },
          agent_2_2_before: {
            zh: '你上个月记过，她说',
            en: 'Last month you noted that ',
            'zh-TW': '你上個月記過，她說',
          },
          agent_2_2_accent: {
            zh: '「老花镜总是找不着」',
            en: '"she can never find her reading glasses"',
            'zh-TW': '「老花眼鏡總是找不著」',
          },
          agent_2_2_after: {
            zh: '。要不要顺路带一副？',
            en: '. Pick up a spare pair on the way?',
            'zh-TW': '。要不要順路帶一副？',
          },
        },
        expand: {
          headline_before: { zh: '拓展你的', en: 'Expand your ', 'zh-TW': '拓展你的' },
          headline_accent: { zh: '「认知边界」', en: '"cognitive boundary"', 'zh-TW': '「認知邊界」' },
          user: { zh: '每日新知', en: 'Something new for today', 'zh-TW': '每日新知' },
          agent_1: {
            zh: '今天从你的一次散步说起。',
            en: 'Today it starts with one of your walks.',
            'zh-TW': '今天從你的一次散步說起。',
          },
          agent_2_intro: { zh: '你写过：', en: 'You wrote:', 'zh-TW': '你寫過：' },
          agent_2_quote: {
            zh: '5 月 8 日：想了一下午的问题，下楼走两圈就通了。',
            en: 'May 8: Stuck all afternoon, solved after two laps around the block.',
            'zh-TW': '5 月 8 日：想了一下午的問題，下樓走兩圈就通了。',
          },
          agent_2_body_before: {
            zh: '心理学管这叫',
            en: 'Psychologists call this ',
            'zh-TW': '心理學把這叫做',
          },
          agent_2_body_accent: { zh: '「酝酿效应」', en: 'incubation', 'zh-TW': '「醞釀效應」' },
          agent_2_body_after: {
            zh: '：放下问题，走错的思路才会松开。',
            en: ': put a problem down, and the wrong approach loosens its grip.',
            'zh-TW': '：放下問題，走錯的思路才會鬆開。',
          },
          agent_2_outro: {
            zh: '下次卡住，早一点出门。',
            en: 'Next time you are stuck, leave sooner.',
            'zh-TW': '下次卡住，早一點出門。',
          },
        },
        skills: {
          headline_before: { zh: '玩法技能', en: 'Skills & plays ', 'zh-TW': '玩法技能' },
          headline_accent: { zh: '「持续更新」', en: '"keep updating"', 'zh-TW': '「持續更新」' },
        },
      },
    },
  },
})
