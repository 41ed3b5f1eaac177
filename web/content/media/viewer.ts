import { lazyComponent } from '@web/kit'

/** The viewer, loaded when it first opens. */
export const MemoMediaViewer = lazyComponent(() => import('./MemoMediaViewer.vue'))
