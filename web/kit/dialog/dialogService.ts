/**
 * Dialogs that plain code opens, with more to choose from than the message box has:
 *
 *     const { confirm, prompt, loading } = useDialog()
 *     if (await confirm({ title: t('import.start'), content: t('import.warning') })) …
 *
 * Several may be open at once. `confirm`, `alert` and its four colours answer false when the dialog is
 * dismissed; `show` and `prompt` then reject with "Dialog closed".
 */
import { h, ref, type Slots } from 'vue'
import TextField from '../controls/TextField.vue'
import { type BodyComponent, mountOnBody } from '../pageContext'
import { kitText } from '../texts'
import Dialog from './Dialog.vue'
import type { DialogButtonDescriptor, DialogOptions } from './dialogOptions'
import { DialogLoading } from './dialogStyles'

export interface DialogResult {
  /** "confirm", "cancel", or the `action` of the pressed button ("button" when it has none). */
  action: string
  button?: DialogButtonDescriptor
  index?: number
  instance?: unknown
}

export interface PromptOptions extends DialogOptions {
  message?: string
  placeholder?: string
  inputType?: string
  defaultValue?: string
}

export interface PromptResult {
  action: 'confirm' | 'cancel'
  value: string | null
}

interface Outdated {
  /** Takes the question away once nothing is left to decide: it then counts as dismissed. */
  signal?: AbortSignal
}

interface Listeners {
  onConfirm?: () => void
  onCancel?: () => void
  onClose?: () => void
  onButtonClick?: (press: { button: DialogButtonDescriptor; index: number }) => void
}

type LiveDialog = BodyComponent<DialogOptions & Listeners & { show: boolean }>

const live = new Set<LiveDialog>()
let created = 0

function open(options: DialogOptions, listeners: Listeners = {}, slots?: Partial<Slots>) {
  created += 1
  const dialog: LiveDialog = mountOnBody(
    Dialog,
    { ...options, ...listeners, show: true, layerKey: `dialog:${created}`, onClosed: () => dialog.remove() },
    slots,
  )
  live.add(dialog)
  const close = () => {
    dialog.props.show = false
    live.delete(dialog)
  }
  return { dialog, close }
}

const closed = () => new Error('Dialog closed')

/** Opens a dialog and answers how it was left. */
function show({ signal, ...options }: DialogOptions & Outdated): Promise<DialogResult> {
  const hasButtons = !!options.buttons?.length
  return new Promise((resolve, reject) => {
    const answer = (action: string) => {
      close()
      resolve({ action })
    }
    const dismiss = () => {
      close()
      reject(closed())
    }
    signal?.addEventListener('abort', dismiss, { once: true })
    const { dialog, close } = open(
      hasButtons ? { ...options, showCancelButton: false, showConfirmButton: false } : options,
      {
        onConfirm: () => answer('confirm'),
        onCancel: () => answer('cancel'),
        onClose: dismiss,
        onButtonClick: ({ button, index }) => {
          if (!hasButtons) return
          if (button.resolve !== false) close()
          resolve({ action: button.action ?? 'button', button, index, instance: dialog })
        },
      },
    )
  })
}

const asContent = <Options extends DialogOptions>(textOrOptions: string | Options) =>
  typeof textOrOptions === 'string' ? { content: textOrOptions } : textOrOptions

/** A question: true when the confirm button is pressed, false for everything else. */
function confirm(textOrOptions: string | (DialogOptions & Outdated)): Promise<boolean> {
  return show({ title: kitText('kit.notice'), maskClosable: false, ...asContent(textOrOptions) }).then(
    ({ action }) => action === 'confirm',
    () => false,
  )
}

/** A message: true when one of its buttons is pressed. */
function alert(textOrOptions: string | DialogOptions): Promise<boolean> {
  return show({ title: kitText('kit.notice'), showCancelButton: false, ...asContent(textOrOptions) }).then(
    () => true,
    () => false,
  )
}

const alertAs = (kind: 'success' | 'error' | 'warning' | 'info') => (textOrOptions: string | DialogOptions) =>
  alert({ title: kitText(`kit.${kind}`), className: `dialog-${kind}`, ...asContent(textOrOptions) })

/** Asks for one line of text; a text in place of options is the title. */
function prompt(textOrOptions: string | PromptOptions): Promise<PromptResult> {
  const given = typeof textOrOptions === 'string' ? { title: textOrOptions } : textOrOptions
  const { message, placeholder, inputType = 'text', defaultValue = '', content, ...options } = given
  const text = ref(defaultValue)
  const title = options.title ?? kitText('kit.inputTitle')
  return new Promise((resolve, reject) => {
    const answer = (result: PromptResult) => {
      close()
      resolve(result)
    }
    const confirmText = () => answer({ action: 'confirm', value: text.value })
    const input = () =>
      h(TextField, {
        class: 'dialog-input',
        label: title,
        type: inputType,
        placeholder: placeholder ?? kitText('kit.inputPlaceholder'),
        modelValue: text.value,
        'onUpdate:modelValue': (value: string) => (text.value = value),
        onEnter: confirmText,
      })
    const words = content ?? message
    const { close } = open(
      { ...options, title },
      {
        onConfirm: confirmText,
        onCancel: () => answer({ action: 'cancel', value: null }),
        onClose: () => {
          close()
          reject(closed())
        },
      },
      { default: () => [h('div', { class: 'dialog-prompt' }, [words ? h('p', words) : null, input()])] },
    )
  })
}

/** Holds everything up until `close()`; the user cannot dismiss it. */
function loading(textOrOptions: string | DialogOptions = {}) {
  const { content = kitText('kit.pleaseWait'), ...options } = asContent(textOrOptions) as DialogOptions
  const { dialog, close } = open(
    {
      title: kitText('common.loading'),
      className: 'dialog-loading',
      showFooter: false,
      closable: false,
      maskClosable: false,
      ...options,
    },
    {},
    { default: () => [h(DialogLoading, () => content)] },
  )
  return { close, instance: dialog }
}

const operations = {
  show,
  confirm,
  alert,
  success: alertAs('success'),
  error: alertAs('error'),
  warning: alertAs('warning'),
  info: alertAs('info'),
  prompt,
  loading,
}

/** The same operations with options of their own under those of each call. */
function create(defaults: DialogOptions): typeof operations {
  const withDefaults = ([name, ask]: [string, (options: DialogOptions) => unknown]) => [
    name,
    (given: string | DialogOptions = {}) => {
      const options = typeof given === 'string' ? { [name === 'prompt' ? 'title' : 'content']: given } : given
      return ask({ ...defaults, ...options })
    },
  ]
  return Object.fromEntries(Object.entries(operations).map(withDefaults)) as typeof operations
}

/** Takes every dialog away at once; their questions stay unanswered. */
function destroyAll() {
  for (const dialog of live) dialog.remove()
  live.clear()
  created = 0
}

export const dialogService = { ...operations, create, destroyAll }

export const useDialog = () => dialogService
