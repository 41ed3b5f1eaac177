/**
 * The one way to open a sheet, from wherever in the page: `openSheet('settings', { initialTab: 'account' })`.
 * The sheet host of the window draws it. Which sheets there are, and what they need, stands in `sheetTypes.ts`.
 */
import { isSecondClick } from '@web/kit'
import { eventBus } from '@web/services'
import { sheetOf } from '../features'
import type { Sheets, SheetType } from './sheetTypes'

declare module '@web/services/eventBus' {
  interface BusEvents {
    'open-sheet': SheetRequest
  }
}

export interface SheetOptions {
  /** Overrules `staysOpen` of the sheet for this time. */
  forceOpen?: boolean
  /** The sheet waits until these are gone. */
  closeBeforeOpen?: readonly SheetType[]
  /** Asked for by the second half of a double click. A sheet that the first half opened stays. */
  isSecondClick?: boolean
}

export interface SheetRequest extends SheetOptions {
  type: SheetType
  props: { openChainId: string; zIndex?: number; [name: string]: unknown }
}

type Wish<Type extends SheetType> =
  Partial<Sheets[Type]> extends Sheets[Type]
    ? [props?: Sheets[Type], options?: SheetOptions]
    : [props: Sheets[Type], options?: SheetOptions]

let chains = 0
let currentChain: string | undefined
let drops = 0

/** Sheets that wait to hear whether they may open don't open any more. */
export const dropAskedSheets = () => void drops++

/**
 * What opens while another request is being carried out belongs to that one: a sheet that asks for itself as
 * it opens is neither closed nor loaded again.
 */
function request(type: SheetType, props: object, options: SheetOptions) {
  const outer = currentChain
  currentChain = outer ?? `sheet-open-chain:${++chains}`
  try {
    eventBus.emit('open-sheet', { ...options, type, props: { openChainId: currentChain, ...props } })
  } finally {
    currentChain = outer
  }
}

export function openSheet<Type extends SheetType>(type: Type, ...[props, options]: Wish<Type>): void {
  const sheet = sheetOf(type)
  if (!sheet) return console.warn(`No feature brings the sheet "${type}"`)
  const secondClick = isSecondClick()
  const open = () =>
    request(type, props ?? {}, {
      forceOpen: sheet.staysOpen ?? false,
      isSecondClick: secondClick,
      ...options,
    })
  const mayOpen = sheet.mayOpen?.() ?? true
  const dropsBefore = drops
  if (mayOpen === true) open()
  else if (mayOpen)
    mayOpen.then(
      (isAllowed) => isAllowed && drops === dropsBefore && open(),
      (error: unknown) => console.error(`The sheet "${type}" did not open`, error),
    )
}

export const closeSheet = (type: SheetType): void => eventBus.emit('close-sheet-by-type', type)
export const closeAllSheets = (): void => eventBus.emit('close-all-sheets')
