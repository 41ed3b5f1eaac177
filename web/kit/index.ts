/**
 * The interface kit: everything that views are made of. What each piece is for, and how it is used in
 * one line, stands at the top of its file; `samples.html` shows them all (`npx vite`).
 */
export { kit } from './install'

// Controls
export { default as Button } from './controls/Button.vue'
export { default as IconButton } from './controls/IconButton.vue'
export { default as TextField } from './controls/TextField.vue'

export { default as BottomActionButton } from './controls/BottomActionButton.vue'
export { default as CircularProgressRing } from './controls/CircularProgressRing.vue'
export { default as DropDown } from './choice/DropDown.vue'
export type { DropDownItem } from './choice/dropDownChoice'
export { default as SegmentedControl } from './choice/SegmentedControl.vue'
export { default as Switch } from './controls/Switch.vue'
export { showWholeIfCut } from './controls/tooltips'

// Rows of settings, sheets and pickers
export { default as AiGeneratedDisclaimer } from './rows/AiGeneratedDisclaimer.vue'
export { default as FooterNote } from './rows/FooterNote.vue'
export { default as GroupHeader } from './rows/GroupHeader.vue'
export type { HeaderButtonDescriptor } from './rows/GroupHeader.vue'
export { default as IntroCard } from './rows/IntroCard.vue'
export { default as LayTransition } from './rows/LayTransition.vue'
export { default as List } from './rows/List.vue'
export type { ListItemDescriptor } from './rows/listItem'
export { default as MenuCell } from './rows/MenuCell.vue'
export { buttonRow, choiceRow, controlRow, switchRow } from './rows/settingRows'

// Rows with an editor stay where they are
export { KeptRow, useKeptRows, useOwnWriting, useWriting } from './keptRows/keptRows'
export { default as KeptRows } from './keptRows/KeptRows.vue'

// What is missing, on its way or new
export { default as EmptyState } from './states/EmptyState.vue'
export { default as LoadFailure } from './states/LoadFailure.vue'
export { default as ProgressBar } from './states/ProgressBar.vue'
export { default as UnreadDot } from './states/UnreadDot.vue'
export { default as Waiting } from './states/Waiting.vue'

// Messages and questions
export { copyWithFeedback, useCopied } from './copying'
export { $alert, $confirm } from './message-box/confirmAndAlert'
export { messageBoxAlert, messageBoxConfirm, messageBoxPrompt } from './message-box/messageBox'
export type { MessageBoxAction, MessageBoxOptions } from './message-box/messageBox'
export { default as ModalMessageBox } from './message-box/ModalMessageBox.vue'
export { messageNotifier } from './snackbar/messageNotifier'
export { default as Snackbar } from './snackbar/Snackbar.vue'
export { default as SnackbarProvider } from './snackbar/SnackbarProvider.vue'
export { snackbarService, useSnackbar } from './snackbar/snackbarService'
export type { SnackbarOptions, SnackbarType } from './snackbar/snackbarService'

// Dialogs, with more to choose from than the message box
export { default as Dialog } from './dialog/Dialog.vue'
export type { DialogButtonDescriptor, DialogOptions } from './dialog/dialogOptions'
export { dialogService, useDialog } from './dialog/dialogService'
export type { DialogResult } from './dialog/dialogService'
export {
  CloseButton,
  DialogBackdrop,
  DialogButton,
  DialogContainer,
  DialogContent,
  DialogFooter,
  DialogTitle,
} from './dialog/dialogStyles'

// Sheets and windows over the page
export { default as GlobalModal } from './modal/GlobalModal.vue'
export { default as Modal } from './modal/Modal.vue'
export { default as Sheet } from './sheet/Sheet.vue'
export { default as SheetBackButton } from './sheet/SheetBackButton.vue'
export { default as SheetItem } from './sheet/SheetItem.vue'

// Menus
export { default as BaseMenu } from './menu/BaseMenu.vue'
export { default as MenuDivider } from './menu/MenuDivider.vue'
export { default as MenuItem } from './menu/MenuItem.vue'
export { default as MenuItemGroup } from './menu/MenuItemGroup.vue'
export { default as MenuItems } from './menu/MenuItems.vue'
export { MenuManager } from './menu/MenuManager'
export { placeMenu, type Box, type MenuPlacement } from './menu/placeMenu'

// Cards that are shared as pictures
export { default as PicturedCard } from './picture/PicturedCard.vue'

// For views that draw a surface of their own
export { selectText } from './controls/selectText'
export { focusVisibly, isComposing } from './keyboard'
export { lazyComponent, withStyles } from './lazyComponent'
export { followPointer } from './pointer/followPointer'
export { scrollersAround } from './scrolling/scrollers'
export { mountOnBody } from './pageContext'
export { emitEditorFloatingLayerClose, onEditorFloatingLayerClose } from './layers/editorFloatingLayer'
export {
  allocateLayerZIndex,
  getLayerZIndex,
  raisePopupZIndex,
  releaseLayerZIndex,
  reserveLayerZIndex,
  zIndexAbovePopups,
} from './layers/layerManager'
export { appendToLayerRoot, floatingLayerZIndex, layerMarks, resolveLayerRoot } from './layers/layerRoot'
export { isSecondClick } from './layers/repeatedPresses'
export { holdSurfaces, isAnySurfaceOpen } from './layers/surfaceStack'
export { useSurface } from './layers/useSurface'
