/**
 * The parts that a dialog is drawn with, for views that build an overlay like it:
 * `<DialogBackdrop><DialogContainer><DialogTitle>…`. Whoever uses them answers for focus and Escape with
 * `useSurface`; `Dialog` does that already.
 */
import { defineComponent, h, type PropType } from 'vue'
import Button from '../controls/Button.vue'
import IconButton from '../controls/IconButton.vue'
import { cssLength } from '@web/icons/cssLength'
import { kitText } from '../texts'
import './dialog.css'

type Length = number | string

/**
 * No props are declared, so a class, style or listener given to such a part falls through to its
 * element, where a given class joins the fixed one.
 */
const part = (tag: string, className: string) =>
  defineComponent({
    // The slot is read in the inner function, which runs at each render; read in setup, its
    // content would not follow later changes.
    setup:
      (_, { slots }) =>
      () =>
        h(tag, { class: className }, slots.default?.()),
  })

export const DialogBackdrop = part('div', 'backdrop dialog-backdrop')
export const DialogTitle = part('h2', 'surface-title dialog-title')
export const DialogContent = part('div', 'surface-content dialog-content')
export const DialogFooter = part('div', 'surface-buttons dialog-footer')

export const DialogLoading = defineComponent({
  setup:
    (_, { slots }) =>
    () =>
      h('div', { class: 'dialog-loading-content' }, [
        h('span', { class: 'dialog-spinner spinner' }),
        h('p', slots.default?.()),
      ]),
})

export const DialogContainer = defineComponent({
  props: {
    width: { type: [Number, String] as PropType<Length>, default: '400px' },
    maxWidth: { type: [Number, String] as PropType<Length>, default: '90vw' },
  },
  setup: (props, { slots }) => {
    // Called during render, so a changed size is drawn again. The width reaches the stylesheet as
    // a custom property, while maxWidth is set on the element itself.
    const size = () => ({ '--dialog-width': cssLength(props.width), maxWidth: cssLength(props.maxWidth) })
    return () => h('section', { class: 'surface-box dialog-container', style: size() }, slots.default?.())
  },
})

/**
 * It declares no events: a click listener put on it falls through to IconButton.
 */
export const CloseButton = defineComponent({
  setup: () => () =>
    h(IconButton, { class: 'dialog-close', icon: 'xmark', size: 'large', label: kitText('common.close') }),
})

export type DialogButtonVariant =
  | 'secondary'
  | 'confirm'
  | 'primary'
  | 'default'
  | 'success'
  | 'error'
  | 'danger'
  | 'warning'
  | 'warn'
  | 'info'
  | 'primary-purple'

const NEUTRAL = ['secondary', 'confirm']
const RED = ['error', 'danger', 'warning', 'warn']

export const DialogButton = defineComponent({
  props: {
    variant: { type: String as PropType<DialogButtonVariant>, default: 'primary' },
    disabled: Boolean,
    loading: Boolean,
  },
  setup: (props, { slots }) => {
    // Brings the variants down to three looks of Button: warn gives danger, confirm gives
    // secondary, and what stands in neither list, such as success, gives primary. The class keeps
    // the variant's own name, so success and info can still be styled apart.
    const look = () =>
      NEUTRAL.includes(props.variant) ? 'secondary' : RED.includes(props.variant) ? 'danger' : 'primary'
    return () =>
      h(
        Button,
        {
          class: `dialog-button dialog-button-${props.variant}`,
          variant: look(),
          disabled: props.disabled,
          loading: props.loading,
        },
        slots,
      )
  },
})
