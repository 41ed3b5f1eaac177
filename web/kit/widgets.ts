/**
 * The pieces of Element Plus that views use, under the client's theme:
 * `import { ElSelect, ElOption } from '@web/kit/widgets'`. Whoever needs another one adds it here, and its
 * style file to `styles/widgets.css`. For buttons, text fields, switches, menus, dialogs and messages the
 * kit has its own: theirs would not stack, speak or look like the rest.
 */
import './styles/widgets.css'
export { ElCheckbox } from 'element-plus/es/components/checkbox/index.mjs'
export { ElDatePicker } from 'element-plus/es/components/date-picker/index.mjs'
export { ElDatePickerPanel } from 'element-plus/es/components/date-picker-panel/index.mjs'
export { ElOption, ElSelect } from 'element-plus/es/components/select/index.mjs'
export { ElTooltip } from 'element-plus/es/components/tooltip/index.mjs'

/** The `popper-options` of a date picker: the widget leaves the dialog of its calendar without a name. */
export const calendarNamed = (name: string) => ({
  onFirstUpdate: ({ elements }: { elements?: { popper: HTMLElement } }) =>
    elements?.popper.setAttribute('aria-label', name),
})
