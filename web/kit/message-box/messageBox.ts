/**
 * Questions that hold everything up until they are answered, from components and plain code alike:
 *
 *     if (await messageBoxConfirm(t('tag.deleteAll'), { title: t('tag.delete'), type: 'danger' })) …
 *     const name = await messageBoxPrompt('', { title: t('tag.rename'), inputValue: tag.name })
 *
 * They never reject: declining answers false. One box is open at a time, and a new question takes the
 * place of the one before, which is then never answered.
 */
import type { Component } from 'vue'
import type { Classes } from '../classes'
import { raisePopupZIndex, zIndexAbovePopups } from '../layers/layerManager'
import { type BodyComponent, mountOnBody } from '../pageContext'
import { kitText } from '../texts'
import ModalMessageBox from './ModalMessageBox.vue'

export type MessageBoxAction = 'confirm' | 'cancel' | 'close'

export interface MessageBoxOptions {
  title?: string
  /** "danger" makes the confirm button red. */
  type?: 'success' | 'warning' | 'danger' | 'info'
  confirmButtonText?: string
  cancelButtonText?: string
  showCancelButton?: boolean
  showInput?: boolean
  inputValue?: string
  inputPlaceholder?: string
  /** Drawn in place of the message. Its event "confirm-disabled" (a flag) switches the confirm button. */
  messageComponent?: Component
  messageProps?: Record<string, unknown>
  /** The message is markup of our own. Never anything that a user or the service wrote. */
  dangerouslyUseHTMLString?: boolean
  /** Keeps a long message inside the window: it scrolls between title and buttons. */
  constrainHeight?: boolean
  confirmClass?: Classes
  cancelClass?: Classes
  theme?: 'dark'
  /** The least z-index; the box always lies above everything that is open. */
  zIndex?: number
}

/** Answers by the name of the button in place of a value. */
interface ActionOptions extends MessageBoxOptions {
  returnAction: true
}
type AnyOptions = MessageBoxOptions & { returnAction?: boolean }

const Z_INDEX = 6000
const LEAVE_MS = 200

let current: BodyComponent<object> | null = null

function ask(message: string, options: AnyOptions): Promise<MessageBoxAction | string | boolean> {
  current?.remove()
  const { inputValue, theme, returnAction, zIndex: floor, ...rest } = options
  const zIndex = zIndexAbovePopups(floor ?? Z_INDEX)
  return new Promise((resolve) => {
    const answer = (action: MessageBoxAction, value: string | boolean) => {
      resolve(returnAction ? action : value)
      box.props.visible = false
      setTimeout(() => {
        box.remove()
        if (current === box) current = null
      }, LEAVE_MS)
    }
    const box = mountOnBody(ModalMessageBox, {
      ...rest,
      message,
      zIndex,
      'data-theme': theme,
      visible: true,
      modelValue: inputValue ?? '',
      onConfirm: (value: string | true) => answer('confirm', value),
      onCancel: () => answer('cancel', false),
      onClose: () => answer('close', false),
    })
    current = box
    raisePopupZIndex(zIndex)
  })
}

/** A message with one button. True once it was pressed, false when the box was closed otherwise. */
export function messageBoxAlert(message: string, options: ActionOptions): Promise<MessageBoxAction>
export function messageBoxAlert(message: string, options?: MessageBoxOptions): Promise<boolean>
export function messageBoxAlert(message: string, options: AnyOptions = {}) {
  const defaults = { type: 'info', title: kitText('kit.notice'), showCancelButton: false } as const
  return ask(message, { ...defaults, confirmButtonText: kitText('common.confirm'), ...options })
}

/** A question: true when the user agrees. */
export function messageBoxConfirm(message: string, options: ActionOptions): Promise<MessageBoxAction>
export function messageBoxConfirm(message: string, options?: MessageBoxOptions): Promise<boolean>
export function messageBoxConfirm(message: string, options: AnyOptions = {}) {
  const defaults = { type: 'warning', title: kitText('kit.question') } as const
  return ask(message, { ...defaults, confirmButtonText: kitText('common.confirm'), ...options })
}

/** Asks for one line of text, and answers it as typed; false when the user declines. */
export function messageBoxPrompt(message: string, options: ActionOptions): Promise<MessageBoxAction>
export function messageBoxPrompt(message: string, options?: MessageBoxOptions): Promise<string | false>
export function messageBoxPrompt(message: string, options: AnyOptions = {}) {
  const defaults = { type: 'info', title: kitText('kit.input'), showInput: true } as const
  return ask(message, { ...defaults, confirmButtonText: kitText('common.save'), ...options })
}
