/*
 * Puts an overlay on the home page and one shared entry into two memo menus; the code behind each
 * comes through a dynamic import.
 */
import { isLocalSlug, type MemoRecord } from '@web/data'
import { defineFeature, type MenuEntry } from '@web/shell/features'

const join: MenuEntry<MemoRecord> = {
  text: 'tooltips.join_float',
  icon: 'floatMemo',
  order: 130,
  isShown: ({ slug }) => !isLocalSlug(slug),
  run: async (memo) => (await import('./joinFloatMemo')).joinFloatMemo(memo),
}

export default defineFeature({
  places: { 'home.overlay': { load: () => import('./MemoFloat.vue') } },
  menuEntries: { memo: [join], memoRecommended: [join] },
})
