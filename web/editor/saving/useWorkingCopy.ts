/**
 * The text in an editor, and the memo that it takes the place of. What differs between them is unsaved: it is kept as a
 * draft (`useDraft.ts`), which all editors of the text show.
 */
import type { Editor } from '@tiptap/core'
import { Fragment, type Node } from '@tiptap/pm/model'
import { Selection } from '@tiptap/pm/state'
import { computed, ref, type ShallowRef } from 'vue'
import { DBUtil, type DraftFiles, isLive, type MemoFile, type MemoRecord } from '@web/data'
import { useBusEvents } from '@web/services'
import type { Draft } from '@web/store'
import type { Attachments } from '../attachments/useAttachments'
import type { KoEditorProps } from '../editorProps'
import { whenComposed } from '../engine/composing'
import { putBefore, startAnew } from '../engine/createEngine'
import { documentHtml, memoContent, textLength } from '../engine/markup'
import { parseDocument } from '../engine/memoParser'
import { storeSent } from './draftsOfDeleted'
import { showText } from './showText'
import { useDraft } from './useDraft'

/** The memo as this text knows it. The next save takes its place. */
export interface Original {
  memo_slug?: string
  memo_id?: number
  /** HTML */
  text: string
  files: readonly MemoFile[]
}

/** What an edit was stored as. */
export interface StoredState {
  content: string
  doc: Node
}

interface Editing {
  props: KoEditorProps
  editor: ShallowRef<Editor | undefined>
  attachments: Attachments
  /** The next memo begins. */
  onReset: () => void
}

export function useWorkingCopy({ props, editor, attachments, onReset }: Editing) {
  const isNewMemo = !props.memo_slug
  let original: Original = {
    memo_slug: props.memo_slug,
    memo_id: props.memo_id,
    text: props.initContent ?? '',
    files: props.initFiles ?? [],
  }
  /** The original as the editor holds it. For a new memo, what it begins with. */
  let originalDoc: Node | undefined
  let isOriginalShown = true
  let doc: Node | undefined
  /** What each new memo begins with. */
  let beginning = ''

  const charCount = ref(0)
  const isTextChanged = ref(false)
  /** The user wrote something that is not stored. Empty lines are no memo. */
  const hasOwnText = computed(() => isTextChanged.value && (!isNewMemo || charCount.value > 0))
  const hasDraft = computed(
    () =>
      hasOwnText.value ||
      attachments.isAdding.value ||
      (isNewMemo ? attachments.fileList.value.length > 0 : attachments.filesTouched.value),
  )

  function note(current: Node) {
    doc = current
    charCount.value = textLength(current)
    isTextChanged.value = !originalDoc?.eq(current)
  }

  const draft = useDraft({
    key: props.draftKey,
    isNewMemo,
    text() {
      const { files, removed } = attachments.unsaved()
      // Who takes their last words back now takes them out of what is being stored.
      const isUnsaved = hasOwnText.value || files.length > 0 || removed.length > 0 || draft.isBeingStored()
      return isUnsaved && doc ? documentHtml(doc) : null
    },
    files: attachments.unsaved,
    replaces: isNewMemo ? undefined : () => original.text,
    show,
    showFiles: attachments.showUnsaved,
    addFiles: attachments.addKept,
    onStored(text) {
      if (editor.value && original.text !== memoContent(text)) goOnOver(memoContent(text), editor.value)
    },
    onOver: (over, isOwn) => void (isNewMemo ? leave() : goOnWithout(over, isOwn)),
  })

  // --- What other editors and devices write

  function show({ text, replaces }: Draft, before?: string) {
    const engine = editor.value
    if (!engine || engine.isDestroyed) return
    if (!isNewMemo && replaces !== undefined && replaces !== original.text) goOnOver(replaces, engine)
    if (showText(engine, text, before)) return
    // Both have changed the same words at once.
    const known = parseDocument(before!, engine.schema).children
    const isNew = (line: Node) => !known.some((one) => one.eq(line))
    putBefore(engine, Fragment.from(parseDocument(text, engine.schema).children.filter(isNew)))
  }

  /** The memo has this text by now. */
  function goOnOver(text: string, { schema }: Editor) {
    original = { ...original, text }
    originalDoc = parseDocument(text, schema)
    void findOriginal().then((memo) => memo && goOnWithFiles(memo))
  }

  const findOriginal = () => DBUtil.findMemo(original.memo_id, original.memo_slug).catch(() => undefined)

  /** The memo was stored by another editor: what that one had put in is in the memo now. */
  function goOnWithFiles({ files = [] }: MemoRecord) {
    original = { ...original, files }
    attachments.setFiles(files, true)
  }

  function showMemo({ id, slug, content, files = [] }: MemoRecord, goesOn = false) {
    const engine = editor.value
    if (!engine || engine.isDestroyed) return
    original = { memo_slug: slug, memo_id: id, text: content, files }
    showText(engine, content, undefined, { isUndoable: false })
    originalDoc = engine.state.doc
    note(originalDoc)
    attachments.setFiles(files, goesOn)
  }

  /** The new memo that stood here is stored or given up. */
  function leave() {
    attachments.setFiles([])
    reset()
  }

  /** The edit that stood here is stored or given up. */
  async function goOnWithout({ text, isBeingStored: isStored }: Draft, isOwn: boolean) {
    const engine = editor.value
    if (!engine || engine.isDestroyed || !doc) return
    const content = memoContent(text)
    if (isStored) {
      original = { ...original, text: content }
      originalDoc = parseDocument(text, engine.schema)
      note(doc)
    }
    const memo = await findOriginal()
    const copy = memo?.continued_in && !isLive(memo) && (await DBUtil.findMemo(null, memo.continued_in))
    if (engine.isDestroyed) return
    const isNewer = draft.name() || documentHtml(doc) !== text
    // The memo is gone, and another editor has made a copy of the text.
    if (copy && !isNewer && copy.content.endsWith(content)) return showMemo(copy, isStored)
    if (memo && isLive(memo) && !isNewer && (isStored || !isOwn)) {
      // Undoing brings back what was given up.
      if (!isStored) showText(engine, memo.content)
      return showMemo(memo, isStored)
    }
    if (memo && isStored) goOnWithFiles(memo)
    // What was given up elsewhere, and written here, is still unsaved.
    if (!draft.name()) draft.change()
  }

  /**
   * The text follows the memo. Who has just begun to write may have been faster than the news of what another device wrote
   * before: these words come in beside theirs.
   */
  async function followMemo({ id }: MemoRecord) {
    const engine = editor.value
    if (!engine || isNewMemo || id !== original.memo_id) return
    await whenComposed(engine)
    // While the database is busy, news of an older text may come after a newer one is stored.
    const memo = await findOriginal()
    if (!memo || !isLive(memo)) return
    const { content } = memo
    const { text: before } = original
    if (engine.isDestroyed || content === before || draft.isBeingStored()) return
    if (!hasDraft.value) return showMemo(memo)
    if (!draft.isLeading()) return
    // Else the next save decides.
    if (!showText(engine, content, before, { isUndoable: false })) return
    goOnOver(content, engine)
    note(engine.state.doc)
  }
  useBusEvents({ 'memo-updated': followMemo })

  // --- New memos

  function showBeginning() {
    const engine = editor.value
    if (!engine) return
    originalDoc = parseDocument(beginning, engine.schema)
    if (originalDoc.eq(engine.state.doc)) return
    showText(engine, beginning)
    const { state, view } = engine
    view.dispatch(state.tr.setSelection(Selection.atEnd(state.doc)))
  }

  /** Begins the next memo. */
  function reset() {
    if (!editor.value) return
    originalDoc = startAnew(editor.value, parseDocument(beginning, editor.value.schema).content)
    note(originalDoc)
    onReset()
  }

  /** Texts that came to nothing yet stand before what has been written since. */
  function putBack(texts: readonly Node[]) {
    const engine = editor.value
    if (!engine || engine.isDestroyed || !texts.length) return
    const content = texts.reduce((all, { content }) => all.append(content), Fragment.empty)
    if (hasOwnText.value) putBefore(engine, content)
    else note(startAnew(engine, content))
    draft.change()
    void draft.flush()
  }

  async function takeLeft() {
    if (isNewMemo && props.draftKey) await storeSent(props.draftKey)
    const left = await draft.takeLeft()
    const engine = editor.value
    if (!left || !engine || engine.isDestroyed) return
    const texts = left.texts.map((html) => parseDocument(html, engine.schema))
    putBack(texts.filter((text) => textLength(text) > 0))
    left.files.forEach((files: DraftFiles) => attachments.addKept(files))
    left.taken()
  }

  return {
    draft,
    charCount,
    isTextChanged,
    hasDraft,
    putBack,
    reset,
    /** What is unsaved here has another place, or none. A new memo begins. */
    giveUp() {
      draft.giveUp()
      leave()
    },
    takeLeft,

    get original() {
      return original
    },

    /** The text to begin with. */
    open(): string {
      const kept = draft.open()
      isOriginalShown = !kept
      if (!isNewMemo) original.text = kept?.replaces ?? original.text
      return kept?.text ?? original.text
    },

    /** The editor is there, with that text. */
    begin(engine: Editor) {
      const shown = engine.state.doc
      originalDoc = isOriginalShown ? shown : parseDocument(original.text, engine.schema)
      note(shown)
      if (props.initFiles?.length) attachments.setFiles(props.initFiles)
      draft
        .restore()
        .then(takeLeft)
        .catch((error: unknown) => console.warn('A draft could not be read', error))
    },

    /** The user has changed the text. */
    change(current: Node) {
      note(current)
      draft.change()
    },

    beginWith(html: string) {
      beginning = html
      if (isNewMemo && !hasDraft.value) showBeginning()
    },

    /** An edit is stored. What has been written since goes on from there. */
    goOnFrom({ id, slug, files = [] }: MemoRecord, stored: StoredState) {
      original = { memo_slug: slug, memo_id: id, text: stored.content, files }
      originalDoc = stored.doc
      if (doc) note(doc)
      attachments.setFiles(files, true)
      draft.stored()
    },
  }
}

export type WorkingCopy = ReturnType<typeof useWorkingCopy>
