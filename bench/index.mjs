// What `npm run bench -- NAME` can measure. Each module's default export takes `{engines, sizes, report}`.
export const benches = {
  start: () => import('./start.mjs'),
  idle: () => import('./idle.mjs'),
  data: () => import('./data.mjs'),
  editor: () => import('./editor.mjs'),
  export: () => import('./export.mjs'),
  import: () => import('./import.mjs'),
  statistics: () => import('./statistics.mjs'),
  map: () => import('./map.mjs'),
  list: () => import('./list.mjs'),
  search: () => import('./search.mjs'),
  'large-tag': () => import('./largeTag.mjs'),
  visits: () => import('./visits.mjs'),
}
