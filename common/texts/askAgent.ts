import { defineTexts } from './define'

/** Handing chosen memos to the agent. */
export default defineTexts('components', {
  multiSelect: {
    askAgent: { zh: '问 Agent', en: 'Ask Agent', 'zh-TW': '問 Agent' },
    askAgentLimit: {
      zh: '最多带入 {count} 条笔记，已选取前 {count} 条',
      en: 'Up to {count} memos can be attached; the first {count} were included',
      'zh-TW': '最多帶入 {count} 條筆記，已選取前 {count} 條',
    },
    askAgentUnsynced: {
      zh: '还没同步的笔记暂时无法带入',
      en: 'Memos that are not synced yet cannot be attached',
      'zh-TW': '尚未同步的筆記暫時無法帶入',
    },
  },
})
