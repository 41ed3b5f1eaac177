import { eventBus } from '@web/services'
import { pageStorage } from '@web/store'
import { resetAiDisabledPopupSession } from './ai'
import { defineFeature } from './features'
import { loadHome } from './home/loadHome'
import { tellHostOfLeaving } from './host/leaving'
import { startAnew } from './startAnew'

export default defineFeature({
  routes: [{ path: '/mine', name: 'mine', component: loadHome, meta: { requireAuth: true } }],
  start() {
    // Local storage was lost with it, and is whole again once somebody looks into it.
    eventBus.on('database-lost', () => void pageStorage.keys())
    eventBus.on('database-lost', startAnew)
    eventBus.on('account-leaving', resetAiDisabledPopupSession)
    eventBus.on('account-leaving', tellHostOfLeaving)
  },
})
