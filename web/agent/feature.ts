/*
 * Tells the shell what the agent adds to the app: pages, a panel on the home page, a sheet, a menu
 * entry for selected memos, and handlers for drafts, links and host messages. Views and the ways
 * to open the chat are imported on use, so an app that never opens the agent does not load them at
 * start. A hotkey from the host goes over the event bus to the panel if one is listening, and
 * otherwise back to the host as a request for the window.
 */
import type { AgentWindowRequest } from '@common/host/windowMessages'
import { eventBus, host } from '@web/services'
import { isAiEnabled, passAiSwitch } from '@web/shell/ai'
import { defineFeature } from '@web/shell/features'
import { openSheet } from '@web/shell/sheets'
import { useMemoListStore, useRootStore } from '@web/store'

/**
 * Merged into the shell's own interface, so that openSheet checks the slugs given for 'all_memos'.
 */
declare module '@web/shell/sheets/sheetTypes' {
  interface Sheets {
    all_memos: { slugs: readonly string[] }
  }
}

const ways = () => import('./openChat')

/** The panel takes its unsent chat along into the window. A page without the panel has nothing to take. */
function handleAgentWindowHotkey({ fromTray = false }: AgentWindowRequest): void {
  // The length is what counts: a list of listeners can be there and be empty once the panel has
  // gone.
  if (eventBus.all.get('agent-chat-panel:hotkey')?.length)
    eventBus.emit('agent-chat-panel:hotkey', { fromTray })
  else if (passAiSwitch('shortcut')) host.send('agent-window:open', { memoUrls: [], fromTray })
}

export default defineFeature({
  routes: [
    {
      path: '/labs/agent-chat',
      name: 'labs_agent_chat',
      component: () => import('./view/AgentChatPage.vue'),
      meta: { requireAuth: true, title: 'AI Agent', appleMobileWebAppTitle: 'AI Agent' },
    },
    {
      path: '/agent_window',
      name: 'agent_window',
      component: () => import('./window/AgentWindow.vue'),
      meta: { title: 'kovra - Agent' },
    },
    {
      path: '/:uid/chat',
      name: 'chat',
      component: () => import('./older/LegacyChatPage.vue'),
      meta: { requireAuth: true },
      // Lets in an internal user at their own address only; others land on 'mine'. The id is made
      // a string because route parameters are text.
      beforeEnter({ params }) {
        const { me, is_internal } = useRootStore()
        return (is_internal && String(me?.id) === params.uid) || { name: 'mine' }
      },
    },
  ],
  places: { 'home.aside': { load: () => import('./panel/AgentChatPanel.vue') } },
  hostMessages: {
    'agent-window-hotkey': (request) => handleAgentWindowHotkey(request ?? {}),
    'agent-window-state': (state) => eventBus.emit('agent-window:state', { open: state?.open === true }),
  },
  sheets: { all_memos: { load: () => import('./AllMemos.vue'), staysOpen: true } },
  menuEntries: {
    'memo-selection': [
      {
        text: 'components.multiSelect.askAgent',
        icon: 'agentAiSidebar',
        order: 10,
        isShown: () => isAiEnabled(),
        async run(memos) {
          // The selection is kept if the memos were not handed over, so the user can try again
          // without picking them anew.
          if (await (await ways()).askAgentAboutMemos(memos)) useMemoListStore().SetMultiSelect(false)
        },
      },
    ],
  },
  drafts: {
    'draft:agent_chat': { warning: 'agentUi.unsent', resume: async () => (await ways()).openAgentChat() },
  },
  links: { agent_chat: async (link) => (await ways()).openAgentChatLink(link) },
  start: () => eventBus.on('showMemos', (slugs) => openSheet('all_memos', { slugs })),
})
