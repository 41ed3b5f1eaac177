import { defineFeature } from './features'

export default defineFeature({
  routes: [
    {
      path: '/mine',
      name: 'mine',
      component: () => import('./home/HomePage.vue'),
      meta: { requireAuth: true },
    },
  ],
})
