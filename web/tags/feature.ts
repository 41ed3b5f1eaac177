import { defineFeature } from '@web/shell/features'

export default defineFeature({
  places: {
    'home.sidebar': { load: () => import('./sidebar/Sidebar.vue') },
    'home.overlay': { load: () => import('./editing/TagEditor.vue') },
  },
})
