/** What a host tells the editor, and what it may ask of it. */
import type { Editor } from '@tiptap/core'
import type { MemoFile } from '@web/data'
import type { ClickRelPos } from './engine/caretAtClick'

export interface KoEditorProps {
  /** The memo that is edited; left out, the editor writes a new one. */
  memo_slug?: string
  /** The record's `id`. It finds the memo also after the service gave it another slug. */
  memo_id?: number
  /**
   * Under it the unsaved text is kept: "draft:new", "tray_draft:new", or "draft:edit:" and the slug. Editors with one key
   * show one text. Without a key nothing is kept.
   */
  draftKey?: string
  /** The memo's stored text, or what a new one begins with, as HTML. An unfinished text goes before it. */
  initContent?: string
  initFiles?: readonly MemoFile[]
  placeholder?: string
  /** Whether the editor takes the focus as it appears: "unless-writing" leaves it to a text that the user is at already. */
  autoFocus?: boolean | 'unless-writing'
  /** The click that began the editing: the caret goes there. */
  clickRelPos?: ClickRelPos
  showToolButtons?: boolean
  /** The editor of the quick-note window. */
  isTray?: boolean
  /** The new memo quotes another, and its host closes once it is stored. */
  isAnnotate?: boolean
  /** The editor stands in the window of a pinned memo, which leaves the sync to the main window. */
  isPinWindow?: boolean
}

/** A text that moves to another editor. */
export interface MovedDraft {
  /** HTML */
  content?: string
  files?: readonly MemoFile[]
  /** The id of the draft whose files in the database go before `files`: they may not be uploaded yet. */
  draftKey?: string
}

/** What hosts reach through a reference to the editor. */
export interface KoEditorMethods {
  /** The text engine, once the editor is ready. */
  readonly editor: Editor | undefined
  /** A save is running. */
  readonly loading: boolean
  /** Saves the memo; answers whether it is stored. */
  onSubmit(): Promise<boolean>
  focus(): void
  blur(): void
  /** Forgets the unsaved text and its pictures. */
  deleteDraft(): void
  /** Says what new memos begin with. It goes where nothing else was written, and is no draft by itself. */
  beginWith(html: string): void
  /** Adds a text and pictures behind what is there. */
  receiveDraft(draft: MovedDraft): Promise<void>
  /** Makes the editor small while this list above or below it is scrolled. */
  editorToggle(list: HTMLElement): void
}
