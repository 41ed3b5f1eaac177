import type { Classes } from '../classes'
import {
  type MessageBoxAction,
  messageBoxAlert,
  messageBoxConfirm,
  type MessageBoxOptions,
} from './messageBox'

/** The message box in the calling style of the widget library; options that only that one knows do nothing. */
export interface ConfirmOptions extends MessageBoxOptions {
  confirmButtonClass?: Classes
  cancelButtonClass?: Classes
  callback?: (action: MessageBoxAction) => void
  customClass?: Classes
  distinguishCancelAndClose?: boolean
}

type Ask = (message: string, options: MessageBoxOptions & { returnAction: true }) => Promise<MessageBoxAction>

const rejecting =
  (ask: Ask) =>
  async (
    message: string,
    titleOrOptions?: string | ConfirmOptions,
    options: ConfirmOptions = {},
  ): Promise<'confirm'> => {
    const { confirmButtonClass, cancelButtonClass, callback, ...rest } =
      typeof titleOrOptions === 'object' ? titleOrOptions : { ...options, title: titleOrOptions }
    const action = await ask(message, {
      confirmClass: confirmButtonClass,
      cancelClass: cancelButtonClass,
      ...rest,
      returnAction: true,
    })
    callback?.(action)
    if (action !== 'confirm') throw action
    return action
  }

/** Resolves when the user agrees; rejects with "cancel" or "close" when not. */
export const $confirm = rejecting(messageBoxConfirm)
export const $alert = rejecting(messageBoxAlert)
