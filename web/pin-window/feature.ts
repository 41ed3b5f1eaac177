import { isLocalSlug, type MemoRecord } from '@web/data'
import { boundsOnScreen, host } from '@web/services'
import { defineFeature } from '@web/shell/features'

/** The window opens over the memo's card: the last one, where a sheet shows the memo above its list. */
async function pinMemoToDesk({ slug, fake_slug }: MemoRecord): Promise<void> {
  const card = [...document.querySelectorAll(`.memo-card[data-slug="${CSS.escape(slug)}"]`)].at(-1)
  // In the measure of the page: the new window is not zoomed.
  const height = card && Math.round(card.getBoundingClientRect().height)
  const anchor = card && (await boundsOnScreen(card))
  host.send('pin-memo-to-desk', { slug, localSlug: fake_slug ?? undefined, height, anchor })
}

export default defineFeature({
  routes: [{ path: '/pin_window/:slug', name: 'pin_window', component: () => import('./PinWindow.vue') }],
  menuEntries: {
    memo: [
      {
        text: 'components.Memo.openNewWindow',
        icon: 'open-in-window',
        order: 110,
        isShown: ({ slug }) => host.kind === 'desktop' && !isLocalSlug(slug),
        run: pinMemoToDesk,
      },
    ],
  },
})
