/** What a drop-down shows of its choice, and what a pick makes of it. */

export type OptionValue = string | number

export interface DropDownItem {
  value: OptionValue
  label: string
  disabled?: boolean
  /** It leads to other options, so the menu stays open. */
  keepsOpen?: boolean
}

/** The chosen values; for a single choice the text that is shown, as a rule the option's label. */
export type Choice = OptionValue | readonly OptionValue[]

const matches = (item: DropDownItem, chosen: OptionValue) => item.value === chosen || item.label === chosen

export const isChosen = (choice: Choice, item: DropDownItem) =>
  (Array.isArray(choice) ? choice : [choice as OptionValue]).some((chosen) => matches(item, chosen))

/** "一, 二 +1": the first ones by name, the rest by number. Empty when nothing is chosen. */
export function describeChoice(
  choice: Choice,
  items: readonly DropDownItem[],
  { maxDisplayCount, separator }: { maxDisplayCount: number; separator: string },
): string {
  if (!Array.isArray(choice)) return String(choice)
  const names = choice
    .slice(0, maxDisplayCount)
    .map((chosen: OptionValue) => items.find((item) => matches(item, chosen))?.label ?? chosen)
    .join(separator)
  const more = choice.length - maxDisplayCount
  return more > 0 ? `${names} +${more}` : names
}
