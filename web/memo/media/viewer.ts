import { defineAsyncComponent } from 'vue'

/** The viewer, loaded when it first opens. */
export const MemoMediaViewer = defineAsyncComponent(() => import('./MemoMediaViewer.vue'))
