import { defineFeature } from '@web/shell/features'

export default defineFeature({
  routes: [
    {
      path: '/tray',
      name: 'tray',
      component: () => import('./MemoTray.vue'),
    },
  ],
})
