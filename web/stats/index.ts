/** How much the user writes, for the views that show it. */
export { default as HeatGrid } from './heatGrid/HeatGrid.vue'
