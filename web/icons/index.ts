/** The client's own icons: one SVG file each in this folder, drawn by name with `SvgIcon`. */
export { registerIconSet } from './registerIconSet'
export { default as SvgIcon } from './SvgIcon.vue'
