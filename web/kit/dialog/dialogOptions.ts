import type { Component } from 'vue'
import type { Classes } from '../classes'
import type { DialogButtonVariant } from './dialogStyles'

export type DialogType = 'default' | 'success' | 'error' | 'warning' | 'info' | 'confirm'

export interface DialogOptions {
  /** Colours title and confirm button. */
  type?: DialogType
  title?: string
  content?: string
  /** Shows the close button and lets Escape close. */
  closable?: boolean
  /** What a screen reader says of the close button. */
  closeLabel?: string
  maskClosable?: boolean
  showFooter?: boolean
  showCancelButton?: boolean
  showConfirmButton?: boolean
  cancelButtonText?: string
  confirmButtonText?: string
  /** Something runs: the confirm button turns, and no button can be pressed. */
  loading?: boolean
  zIndex?: number
  width?: number | string
  maxWidth?: number | string
  /** Asked before each close and each confirm; false keeps the dialog as it is. */
  beforeClose?: () => unknown
  beforeConfirm?: () => unknown
  transparentBackdrop?: boolean
  className?: Classes
  /** Drawn in place of the buttons; its events "confirm", "cancel" and "button-click" count as theirs. */
  footerComponent?: Component
  footerComponentProps?: Record<string, unknown>
  /** In place of the two standard buttons. */
  buttons?: DialogButtonDescriptor[]
}

export interface DialogButtonDescriptor {
  text: string
  variant?: DialogButtonVariant
  disabled?: boolean
  loading?: boolean
  /** "confirm", "cancel" or a word of the caller's: the answer's `action`. */
  action?: string
  /** False keeps a dialog of the service open after the press. */
  resolve?: boolean
  /** Runs first; false ends the press there. */
  onClick?: (button: DialogButtonDescriptor, index: number, dialog: unknown) => unknown
}
