/**
 * The interface kit: everything that views are made of. What each piece is for, and how it is used in
 * one line, stands at the top of its file; `npm run samples` shows them all.
 */
export { kit } from './install'

// Controls
export { default as Button } from './controls/Button.vue'
export { default as IconButton } from './controls/IconButton.vue'
export { default as TextField } from './controls/TextField.vue'

// Messages and questions
export { $alert, $confirm } from './message-box/confirmAndAlert'
export { messageBoxAlert, messageBoxConfirm, messageBoxPrompt } from './message-box/messageBox'
export type { MessageBoxAction, MessageBoxOptions } from './message-box/messageBox'
export { default as ModalMessageBox } from './message-box/ModalMessageBox.vue'
export { messageNotifier } from './snackbar/messageNotifier'
export { default as SnackbarProvider } from './snackbar/SnackbarProvider.vue'
export { snackbarService, useSnackbar } from './snackbar/snackbarService'
export type { SnackbarOptions, SnackbarType } from './snackbar/snackbarService'

// For views that draw a surface of their own
export { isComposing } from './keyboard'
export {
  allocateLayerZIndex,
  getLayerZIndex,
  raisePopupZIndex,
  releaseLayerZIndex,
  reserveLayerZIndex,
  zIndexAbovePopups,
} from './layers/layerManager'
export { appendToLayerRoot, floatingLayerZIndex, layerMarks, resolveLayerRoot } from './layers/layerRoot'
export { hideSurfaces, isAnySurfaceOpen } from './layers/surfaceStack'
export { useSurface } from './layers/useSurface'
