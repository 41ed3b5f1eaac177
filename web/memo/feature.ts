import { defineFeature } from '@web/shell/features'

export default defineFeature({
  places: { 'home.overlay': { load: () => import('./whileMemosShow') } },
})
