import { eventBus } from '@web/services'
import { isAiEnabled } from '@web/shell/ai'
import { defineFeature } from '@web/shell/features'
import { openSheet } from '@web/shell/sheets'
import { useMemoListStore } from '@web/store'

declare module '@web/shell/sheets/sheetTypes' {
  interface Sheets {
    all_memos: { slugs: readonly string[] }
  }
}

const ways = () => import('./openChat')

export default defineFeature({
  routes: [
    {
      path: '/labs/agent-chat',
      name: 'labs_agent_chat',
      component: () => import('./view/AgentChatPage.vue'),
      meta: { requireAuth: true, title: 'AI Agent', appleMobileWebAppTitle: 'AI Agent' },
    },
  ],
  sheets: { all_memos: { load: () => import('./AllMemos.vue'), staysOpen: true } },
  menuEntries: {
    'memo-selection': [
      {
        text: 'components.multiSelect.askAgent',
        icon: 'agentAiSidebar',
        order: 10,
        isShown: () => isAiEnabled(),
        async run(memos) {
          if (await (await ways()).askAgentAboutMemos(memos)) useMemoListStore().SetMultiSelect(false)
        },
      },
    ],
  },
  links: { agent_chat: async (link) => (await ways()).openAgentChatLink(link) },
  start: () => eventBus.on('showMemos', (slugs) => openSheet('all_memos', { slugs })),
})
