/**
 * The client's own icons: one SVG file each in this folder, drawn by name with `SvgIcon`.
 *
 * They are one family: outlines on a grid of 16, 1.25 wide with round ends, about 11 units large around the
 * middle, corners of 1.5 or 2. Long straight lines lie on half units, which keeps them sharp at 16 px. An
 * icon in another box is the same drawing, enlarged; the editor's are drawn on 18, their size in its toolbar.
 */
/** Puts the icons into the page. They load beside the entry script: the views that draw them take longer. */
export const registerIconSet = async (): Promise<void> =>
  (await import('./registerIconSet')).registerIconSet()
export { default as SvgIcon } from './SvgIcon.vue'
