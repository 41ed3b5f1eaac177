/**
 * Saves the memo in the editor. A new one leaves the editor as its save begins, so that the next can be written and
 * sent however long that takes; it comes back if it can't be stored. An edit stays until it is stored, and for as long as
 * its user has written on meanwhile.
 */
import type { Editor } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { computed, ref, shallowRef, type ShallowRef } from 'vue'
import { DBUtil, type MemoRecord } from '@web/data'
import { snackbarService } from '@web/kit'
import { translate } from '@web/shell/i18n'
import { environment, eventBus, eventTracker, useTimer } from '@web/services'
import { useOnboardingStore, useRootStore } from '@web/store'
import type { Attachments } from '../attachments/useAttachments'
import type { KoEditorProps } from '../editorProps'
import { whenComposed } from '../engine/composing'
import { characterCount, documentHtml, memoContent, MOST_CHARACTERS, textLength } from '../engine/markup'
import type { MemoSource } from './memoSource'
import { saveEdit, saveFailureText } from './saveMemo'
import type { SentDraft } from './useDraft'
import type { WorkingCopy } from './useWorkingCopy'

const SENT_SHOWN_MS = 1500
/** A double click, a held key, or key and button at once send one memo. */
const SAME_PRESS_MS = 1000

interface Saving {
  props: KoEditorProps
  editor: ShallowRef<Editor | undefined>
  copy: WorkingCopy
  attachments: Attachments
  memoSource: MemoSource
  isMobile: () => boolean
  /** The memo is stored. `isAll`: nothing has been written since its saving began. */
  onSaved: (memo: MemoRecord, isAll: boolean) => void
}

/** A new memo that is being stored. */
interface SentMemo {
  doc: Node
  memo_from: string
  draft: SentDraft
  putFilesBack: () => void
}

export function useSaving(saving: Saving) {
  const { props, editor, copy, attachments, memoSource, isMobile } = saving
  /** Until a new memo has left the editor, or an edit is stored. */
  const running = shallowRef<Promise<boolean>>()
  /** So many new memos are being stored. */
  const sentCount = ref(0)
  const showSentFeedback = ref(false)
  const sentTimer = useTimer()

  function flashSentFeedback() {
    showSentFeedback.value = true
    sentTimer.start(() => (showSentFeedback.value = false), SENT_SHOWN_MS)
  }

  const refuse = (key: string) => snackbarService.error(translate(`koeditor.message.${key}`))

  /** The user pressed the key again while an edit was being stored. */
  let isPressedAgain = false

  /** Answers whether the memo is stored. */
  async function onSubmit(): Promise<boolean> {
    if (!editor.value) return false
    isPressedAgain = !!running.value
    return (running.value ??= submit(editor.value))
  }

  async function submit(engine: Editor): Promise<boolean> {
    const end = () => (running.value = undefined)
    await copy.draft.whenRestored()
    await whenComposed(engine)
    if (props.memo_slug) return inTurn(() => storeEdit(engine)).finally(end)
    const isStored = storeNew(engine)
    end()
    return isStored
  }

  /** What the memo would be stored as; null, and the user knows why, when it can't be. */
  function contentOf(engine: Editor): string | null {
    const { doc } = engine.state
    // The editor can't hold all that a memo from elsewhere may: a text that nobody changed stays as it is stored.
    const stored = props.memo_slug && !copy.isTextChanged.value ? copy.original.text : undefined
    const content = stored ?? memoContent(documentHtml(doc))
    if (!attachments.areFilesReady.value) {
      attachments.tellWhatIsMissing()
      return null
    }
    const length = characterCount(content)
    if (length > MOST_CHARACTERS) {
      refuse('over_limit')
      return null
    }
    if (!length && !textLength(doc) && !attachments.fileList.value.length) {
      refuse('empty_content')
      engine.commands.focus()
      return null
    }
    return content
  }

  const source = () => (isMobile() ? 'mobile' : 'web')

  /** Two windows may save an edit. What the second one stores takes the place of what the first has stored. */
  async function inTurn(store: () => Promise<boolean>): Promise<boolean> {
    const { locks } = environment
    return !!(await (locks ? locks.hold(`storing:${props.draftKey}`, store) : store()))
  }

  async function storeEdit(engine: Editor): Promise<boolean> {
    await copy.draft.catchUp()
    for (;;) {
      const { doc } = engine.state
      const content = contentOf(engine)
      if (content === null) return false
      const files = attachments.fileList.value.map(({ uid }) => uid)
      isPressedAgain = false
      const memo = { content, source: source(), files: attachments.memoFiles() } as const
      const draft = copy.draft.store()
      const saved = await saveEdit(memo, copy.original, draft, props).catch((error: Error) => error)
      if (saved instanceof Error) {
        copy.draft.notStored()
        return tellFailure(saved)
      }
      await whenComposed(engine)
      const isAll =
        engine.state.doc.eq(doc) && attachments.fileList.value.every(({ uid }) => files.includes(uid))
      // A memo that was deleted meanwhile can't be edited: the text has become one of its own.
      const { memo_id } = copy.original
      const isNew = !!memo_id && saved.id !== memo_id
      // What else has come into the memo meanwhile is not in this editor: it is no part of what the next save replaces.
      copy.goOnFrom(saved, { content: isNew ? saved.content : content, doc })
      if (!isAll && isPressedAgain && saved.content === content && !engine.isDestroyed) continue
      finish(saved, isNew, isAll)
      return isAll
    }
  }

  /** Those that could not be stored, until nothing else is on its way: so they come back in their order. */
  let unsent: SentMemo[] = []
  let pressedAt = -Infinity

  /** Nothing was written since the last memo was sent, just now. The tag that the next one begins with is no memo. */
  function isSamePress(): boolean {
    const now = performance.now()
    const isSoon = now - pressedAt < SAME_PRESS_MS
    pressedAt = now
    return isSoon && !copy.isTextChanged.value && !attachments.fileList.value.length
  }

  async function storeNew(engine: Editor): Promise<boolean> {
    if (isSamePress()) return false
    const content = contentOf(engine)
    if (content === null) return false
    const { doc } = engine.state
    const memo_from = memoSource.getMemoFrom(textLength(doc))
    const memo = { content, source: source(), files: attachments.memoFiles(), memo_from }
    const draft = copy.draft.send(documentHtml(doc))
    const sent: SentMemo = { doc, memo_from, draft, putFilesBack: attachments.send() }
    copy.reset()
    sentCount.value++
    const saved = await DBUtil.addMemo(memo, false, draft.name).catch((error: Error) => error)
    sentCount.value--
    if (saved instanceof Error) unsent.push(sent)
    if (unsent.length && !sentCount.value) await putBack(engine)
    if (saved instanceof Error) return tellFailure(saved)
    draft.end('stored')
    finish(saved, true, true)
    return true
  }

  async function putBack(engine: Editor) {
    await whenComposed(engine)
    const memos = unsent
    unsent = []
    // Without its editor a text stays among the drafts, for the next one.
    if (engine.isDestroyed) return memos.forEach(({ draft }) => draft.end('left'))
    for (const { putFilesBack } of memos.toReversed()) putFilesBack()
    copy.putBack(memos.map(({ doc }) => doc))
    if (memos.some(({ memo_from }) => memo_from === 'human')) memoSource.markManualEdit()
    else memoSource.markPasteCaptured()
    for (const { draft } of memos) draft.end('returned')
  }

  function tellFailure(error: Error): false {
    snackbarService.error(saveFailureText(error, translate))
    return false
  }

  function finish(saved: MemoRecord, isNew: boolean, isAll: boolean) {
    eventTracker.track('memo_editor_send')
    if (!props.memo_slug && useRootStore().is_new_user) useOnboardingStore().setMemoHelpTip('0')
    if (props.isTray) flashSentFeedback()
    saving.onSaved(saved, isAll)
    if (isAll) useRootStore().setEditMemoSlug('')
    if (isNew && !props.isTray) eventBus.emit('newMemoCreated', saved)
    // The list that shows the new memo may lie under a sheet.
    if (isNew && props.memo_slug) snackbarService.info(translate('koeditor.message.storedAnew'))
  }

  return {
    loading: computed(() => !!running.value || sentCount.value > 0),
    showSentFeedback,
    onSubmit,
  }
}
