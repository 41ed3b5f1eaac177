import { defineFeature } from './features'
import { loadHome } from './home/loadHome'

export default defineFeature({
  routes: [{ path: '/mine', name: 'mine', component: loadHome, meta: { requireAuth: true } }],
})
