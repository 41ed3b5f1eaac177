/** The report lies above every sheet, and its own dialogs just above it. */
export const REPORT_LAYER = 9999
export const REPORT_DIALOG_LAYER = REPORT_LAYER + 2
