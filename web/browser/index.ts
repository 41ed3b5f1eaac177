export { default as LaunchAppBottom } from './LaunchAppBottom.vue'
