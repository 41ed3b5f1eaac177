import mitt from 'mitt'

/**
 * The events inside one page, with what each carries; `void` where the name says it all.
 * Who owns a record that an event carries declares that event beside the record:
 *
 *     declare module '@web/services/eventBus' {
 *       interface BusEvents { 'memo-updated': MemoRecord }
 *     }
 */
export interface BusEvents {
  // Sync
  'sync-start': void
  /** A sync ended with changes, or its pull failed. */
  'sync-finish': void
  /** A sync ended and nothing had changed. */
  'sync-app-finish': void
  /** Asks for a sync now, and says why. */
  'sync-memo': 'ipc-manual-sync' | 'ipc-main-window-show'
  /** How many changes wait for the service. */
  'action-count-updated': number
  'update-user-memo-state': void

  // Lists
  'memo-list-updated': void
  'load-memos': void
  'click-calendar': { start_date: string; end_date: string }
  'heatgrid:pulse-today': void

  // Tags
  calcTagTree: void
  /** A tag path, or none for all memos. */
  tagClicked: string | void
  'breadcrumb:tag-clicked': void

  // Opening, closing and focus
  /** The host asks for it. Views call `openThread`. */
  'open-memo': { memo_id: string }
  'close-sheet-by-type': string
  'close-all-sheets': void
  'editor-floating-layer-close': {
    source: 'random-walk-open' | 'annotate-sheet-close' | 'sheet-open' | 'sidebar'
    type?: string
  }
  editFocus: void
  searchMemo: void
  'modify-account-dialog-toggle': boolean
  'lock-defer-touch-id': void
  showMemos: readonly string[]
  closeAllMemos: void

  // Agent
  'agent-chat-panel:open': void
  'agent-chat-panel:hotkey': { fromTray: boolean }
  'agent-chat-panel:dock-resize':
    | { phase: 'start'; dx: 0; slack: number }
    | { phase: 'move'; dx: number }
    | { phase: 'end'; dx: 0 }
    | { phase: 'reset' }
  'agent-window:state': { open: boolean; [field: string]: unknown }
  'aiMaster:disabled': void

  // The page itself
  /** The connection works again. */
  online: void
  /** The local database cannot be opened, and loading the page again does not help. */
  showResetDatabase: true
  /** This page can never use its database again. The next one can. */
  'database-lost': void
}

type PayloadOf<Name extends keyof BusEvents> = void extends BusEvents[Name]
  ? [payload?: BusEvents[Name]]
  : [payload: BusEvents[Name]]

/** Tells everybody inside one page what happened. It never reaches another window. */
export interface EventBus {
  on<Name extends keyof BusEvents>(name: Name, handler: (payload: BusEvents[Name]) => void): void
  /** Without a handler, everybody's handlers of that event go. */
  off<Name extends keyof BusEvents>(name: Name, handler?: (payload: BusEvents[Name]) => void): void
  /** Runs the handlers at once, in the order they came. One that throws stops those after it. */
  emit<Name extends keyof BusEvents>(name: Name, ...payload: PayloadOf<Name>): void
  readonly all: ReadonlyMap<keyof BusEvents, readonly unknown[]>
}

export const createEventBus = (): EventBus => mitt() as unknown as EventBus
