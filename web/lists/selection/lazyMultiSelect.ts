import { lazyComponent } from '@web/kit'

export const MultiSelect = lazyComponent(() => import('./MultiSelect.vue'))
