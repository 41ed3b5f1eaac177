/**
 * What the home page offers to the views in it. Each main view begins with `HomeHeader.vue`, and holds its
 * contents in the class "home-measure": header, editor and cards then share one width and one left edge.
 */
export { applyFilters, openThread, showMemos } from './homeCommands'
export { closeSidebar, toggleSidebar } from './sidebar'
export { useViewParameter } from './useViewParameter'
