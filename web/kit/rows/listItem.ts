import type { Component } from 'vue'

/** A component with what it is drawn with; `text` is what stands inside it. */
export interface Drawn {
  component: Component
  props?: Record<string, unknown>
  text?: string
}

/** Something to press at the right end of a row; pressing it does not press the row. */
export interface RowAction extends Drawn {
  onClick?: (row: ListItemDescriptor, index: number) => void
}

export interface ListItemDescriptor {
  /** The place in the list when left out. */
  key?: string | number
  title: string | Drawn
  subtitle?: string | Drawn
  icon?: Component | Drawn
  /** A text is only read; an object is drawn and can be pressed. */
  rightContent?: string | RowAction
  rightIcon?: Component
  rightAction?: RowAction
  /** The chevron at the end, there by default. */
  showArrow?: boolean
  /** False: the row takes no clicks and has no chevron. */
  clickable?: boolean
  disabled?: boolean
  variant?: 'danger' | 'info'
  /** Icon and words stand at the top of a high row. */
  alignIconStart?: boolean
  onClick?: (row: ListItemDescriptor, index: number) => void
  /** Tells which row is the current one. */
  chat_id?: string | number
  /** Whatever the owner wants back with the row. */
  [field: string]: unknown
}
