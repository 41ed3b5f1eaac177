import { defineFeature } from '@web/shell/features'
import ResetDB from './ResetDB.vue'

export default defineFeature({ places: { 'page.overlay': { component: ResetDB } } })
