/**
 * The rows that settings are made of, for a `List`: a title, and a control at its right. Each shows what its owner
 * keeps, and has no state of its own. `more` adds to the row, a subtitle for instance. A row is known by its
 * place, not by its title: it keeps the focus when the language changes.
 */
import type { Component } from 'vue'
import DropDown from '../choice/DropDown.vue'
import Button from '../controls/Button.vue'
import Switch from '../controls/Switch.vue'
import type { ListItemDescriptor } from './listItem'

type More = Partial<ListItemDescriptor>

/** With any control that takes a `label`: the row's title names it for screen readers. */
export const controlRow = (
  title: string,
  component: Component,
  props: Record<string, unknown>,
  more: More = {},
): ListItemDescriptor => ({
  title,
  clickable: false,
  rightAction: { component, props: { label: title, ...props } },
  ...more,
})

export const switchRow = (
  title: string,
  isOn: boolean,
  change: (isOn: boolean) => unknown,
  more: More = {},
) =>
  controlRow(
    title,
    Switch,
    { modelValue: isOn, disabled: more.disabled, 'onUpdate:modelValue': change },
    more,
  )

export function choiceRow<Value extends string | number>(
  title: string,
  options: readonly (readonly [value: Value, label: string])[],
  chosen: unknown,
  choose: (value: Value) => unknown,
): ListItemDescriptor {
  const dropdownItems = options.map(([value, label]) => ({ value, label }))
  const shown = dropdownItems.find(({ value }) => value === chosen)?.label ?? ''
  return controlRow(title, DropDown, { title: shown, dropdownItems, onSelect: choose })
}

export const buttonRow = (
  title: string,
  text: string,
  press: () => unknown,
  more: More = {},
): ListItemDescriptor => ({
  title,
  clickable: false,
  rightAction: {
    component: Button,
    text,
    // Several rows have a button with the same word.
    props: { variant: 'text', disabled: more.disabled, 'aria-description': title },
    onClick: () => void press(),
  },
  ...more,
})
