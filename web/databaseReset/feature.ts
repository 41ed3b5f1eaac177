import { defineFeature } from '@web/shell/features'

export default defineFeature({ places: { 'page.overlay': { load: () => import('./ResetDB.vue') } } })
