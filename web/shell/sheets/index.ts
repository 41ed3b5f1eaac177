/**
 * Opening and closing sheets, for every view. A window that shows them holds one `SheetManagerPage.vue`; the
 * home page does.
 */
export { closeAllSheets, closeSheet, openSheet } from './SheetManager'
