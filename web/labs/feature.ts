import { defineFeature, type LoadView } from '@web/shell/features'
import { pageRouter } from '@web/shell/router/pageRouter'

const tool = (path: string, name: string, component: LoadView) => ({
  path: `/labs/${path}`,
  name,
  component,
  meta: { requireAuth: true },
})

const row = (text: string, name: string, order: number) => ({
  text,
  icon: 'scan',
  order,
  run: () => pageRouter().push({ name }),
})

export default defineFeature({
  routes: [
    tool('batch-restore', 'labs_batch_restore', () => import('./restore/LabsBatchRestorePage.vue')),
    tool(
      'control-char-clean',
      'labs_control_char_clean',
      () => import('./clean/LabsControlCharCleanPage.vue'),
    ),
    tool(
      'quote-entity-clean',
      'labs_quote_entity_clean',
      () => import('./clean/LabsQuoteEntityCleanPage.vue'),
    ),
    tool('images', 'labs_images', () => import('./LabsImagesPage.vue')),
    tool('restore', 'restore', () => import('./MemoRecoveryPage.vue')),
    tool('migration', 'labs_migration', () => import('./demos/LabsMigrationPage.vue')),
    tool('recorder', 'labs_recorder', () => import('./demos/LabsRecorderPage.vue')),
    tool('search', 'labs_search', () => import('./demos/LabsSearchPage.vue')),
  ],
  menuEntries: {
    labs: [
      row('pages.LabsControlCharClean.title', 'labs_control_char_clean', 10),
      row('pages.LabsQuoteEntityClean.title', 'labs_quote_entity_clean', 20),
    ],
  },
})
