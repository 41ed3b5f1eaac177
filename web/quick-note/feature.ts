import { defineFeature } from '@web/shell/features'

export default defineFeature({
  routes: [
    {
      path: '/tray',
      name: 'tray',
      component: () => import('./MemoTray.vue'),
      // Without the lists of memos and tags: the editor opens none.
      meta: { showsWhileLocked: true },
    },
  ],
})
