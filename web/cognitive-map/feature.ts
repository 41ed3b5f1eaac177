/*
 * Registers the map's sheet, whose component loads on demand, and a user menu entry that opens it.
 * The name given to `openSheet` has to stay equal to the key under `sheets`.
 */
import { eventTracker } from '@web/services'
import { passAiGate } from '@web/shell/ai'
import { defineFeature } from '@web/shell/features'
import { openSheet } from '@web/shell/sheets'

export default defineFeature({
  sheets: {
    cognitive_map: { load: () => import('./CognitiveMap.vue'), mayOpen: passAiGate, staysOpen: true },
  },
  menuEntries: {
    user: [
      {
        text: 'components.sidebar.userMenu.cognitiveMap',
        icon: 'compass',
        order: 20,
        run() {
          eventTracker.track('user_menu_cognitive_map')
          openSheet('cognitive_map')
        },
      },
    ],
  },
})
