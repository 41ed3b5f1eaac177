/*
 * Registers one settings pane, one sheet and three routes, with the components behind dynamic
 * imports so that their code stays out of the first load.
 */
import { defineFeature } from '@web/shell/features'

export default defineFeature({
  settingsPanes: { connect: { load: () => import('./ConnectPane.vue') } },
  sheets: { notion_sync: { load: () => import('./notion/NotionSyncSheet.vue'), staysOpen: true } },
  routes: [
    {
      path: '/integration/grant',
      name: 'integration_grant',
      component: () => import('./authorize/McpAuthorize.vue'),
    },
    {
      path: '/ios-shortcuts',
      name: 'shortcuts',
      component: () => import('./webhook/IosShortcutsPage.vue'),
      meta: { requireAuth: true },
    },
    {
      // Where Notion sends the user back.
      path: '/notion_auth',
      name: 'notion_auth',
      // Passes on only the code and state; useNotionSync reads both from the query of the current
      // route.
      redirect: ({ query: { code, state } }) => ({
        path: '/mine',
        query: { source: 'notion_sync', code, state },
      }),
    },
  ],
})
