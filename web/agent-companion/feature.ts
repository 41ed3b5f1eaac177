/*
 * Declares the agent's routes, sheets and links to the shell as one feature. Pages, sheets and
 * link handlers are imported when they are first needed, so registering the feature does not load
 * them. Links under `labs` are sorted by path here and then handed to `./links`.
 */
import type { RouteRecordRaw } from 'vue-router'
import { passAiSwitch } from '@web/shell/ai'
import { defineFeature } from '@web/shell/features'

/**
 * Merges into the shell's `Sheets`, so that opening this sheet is type-checked with its
 * parameters.
 */
declare module '@web/shell/sheets/sheetTypes' {
  interface Sheets {
    /** `source` says what led there. */
    agent_weixin_intro: { source?: string }
  }
}

/**
 * Anchored at both ends: `/labs/agent-chat` matches, `/labs/agent-chat-icons` does not.
 */
const AGENT_PAGE = /^\/labs\/(?:agent-(?:chat|weixin|intro|skill)|mirel)$/

const titled = (title: string) => ({ requireAuth: true, title, appleMobileWebAppTitle: title })
const standalone = { requireAuth: true, standalone: true }

const routes: RouteRecordRaw[] = [
  {
    path: '/labs/agent-weixin',
    name: 'labs_agent_weixin',
    component: () => import('./pages/AgentWeixinPage.vue'),
    meta: titled('AI Agent'),
    // True lets the visit go on. With `?theme=dark&a=1` it goes to
    // `/mine?theme=dark&a=1&source=agent_weixin` instead; a `source` already there is overwritten.
    beforeEnter: ({ query }) =>
      query.theme !== 'dark' || { path: '/mine', query: { ...query, source: 'agent_weixin' } },
  },
  {
    path: '/labs/mirel',
    name: 'labs_mirel',
    // The query is passed on, so the guard of the target route still sees `theme`.
    redirect: ({ query }) => ({ path: '/labs/agent-weixin', query }),
  },
  {
    path: '/labs/agent-intro',
    name: 'labs_agent_intro',
    component: () => import('./intro/AgentIntroPage.vue'),
    meta: standalone,
  },
  {
    path: '/labs/agent-skill',
    name: 'labs_agent_skill',
    component: () => import('./pages/AgentSkillPage.vue'),
    meta: { ...standalone, ...titled('技能与玩法') },
  },
  {
    path: '/labs/agent-chat-icons',
    name: 'labs_agent_chat_icons',
    component: () => import('./pages/AgentIconGallery.vue'),
    meta: standalone,
  },
  {
    path: '/agent-help',
    name: 'agent_help',
    component: () => import('./help/AgentHelp.vue'),
    meta: { standalone: true, title: 'kovra Agent 玩法墙' },
  },
]

export default defineFeature({
  routes,
  sheets: {
    // The home page's address opens it without the AI gate, which it asks itself before it sets the agent up.
    agent_weixin: { load: () => import('./management/AgentWeixinSheet.vue') },
    agent_weixin_intro: {
      load: () => import('./intro/AgentIntroSheet.vue'),
      staysOpen: true,
      mayOpen: passAiSwitch,
    },
  },
  links: {
    agent_cron: async ({ query }) => (await import('./links')).openCronExecutionLink(query.cron_execution_id),
    // False for any other path under `labs`, and `./links` is not loaded then.
    labs: (link) =>
      AGENT_PAGE.test(link.path) && import('./links').then((links) => links.openAgentPageLink(link)),
  },
})
