/** The kinds of rows that settings are made of. Each shows what its owner keeps, and has no state of its own. */
import { Button, DropDown, type ListItemDescriptor, Switch } from '@web/kit'

type More = Partial<ListItemDescriptor>

export const switchRow = (
  title: string,
  isOn: boolean,
  change: (isOn: boolean) => unknown,
  more: More = {},
): ListItemDescriptor => ({
  key: title,
  title,
  clickable: false,
  rightAction: {
    component: Switch,
    props: { label: title, modelValue: isOn, disabled: more.disabled, 'onUpdate:modelValue': change },
  },
  ...more,
})

export function choiceRow<Value extends string | number>(
  title: string,
  options: readonly (readonly [value: Value, label: string])[],
  chosen: string | number,
  choose: (value: Value) => unknown,
): ListItemDescriptor {
  const dropdownItems = options.map(([value, label]) => ({ value, label }))
  const shown = dropdownItems.find(({ value }) => value === chosen)?.label ?? ''
  return {
    key: title,
    title,
    clickable: false,
    rightAction: {
      component: DropDown,
      props: { label: title, title: shown, dropdownItems, onSelect: choose },
    },
  }
}

export const buttonRow = (
  title: string,
  text: string,
  press: () => unknown,
  more: More = {},
): ListItemDescriptor => ({
  key: title,
  title,
  clickable: false,
  rightAction: {
    component: Button,
    text,
    // Several rows have a button with the same word.
    props: {
      variant: 'text',
      'aria-description': title,
      style: { color: 'var(--accent-text)', marginRight: '-12px' },
    },
    onClick: () => void press(),
  },
  ...more,
})
