/*
 * Registers two routes and one settings pane with the shell; each component stands behind a
 * dynamic import, so its code is fetched only when it is asked for.
 */
import { defineFeature } from '@web/shell/features'

export default defineFeature({
  routes: [
    {
      path: '/labs/import',
      name: 'labs_import',
      component: () => import('./page/LabsImportPage.vue'),
      meta: { requireAuth: true },
    },
    { path: '/import_desc', name: 'import_desc', component: () => import('./guides/ImportDesc.vue') },
  ],
  settingsPanes: {
    data: {
      load: () => import('./settings/ImportContent.vue'),
      order: 10,
      section: { name: 'import', text: 'components.sidebar.userMenu.exportMenu.option2' },
    },
  },
})
