/**
 * Saves the memo in the editor. The editor keeps the focus and takes every key meanwhile: what was typed after the
 * save began is the beginning of the next memo.
 */
import type { Editor } from '@tiptap/core'
import type { Fragment } from '@tiptap/pm/model'
import { ref, type ShallowRef } from 'vue'
import { DBUtil, type DraftName, type MemoRecord } from '@web/data'
import { snackbarService } from '@web/kit'
import { translate } from '@web/shell/i18n'
import { eventBus, eventTracker, useTimer } from '@web/services'
import { useOnboardingStore, useRootStore } from '@web/store'
import type { Attachments } from '../attachments/useAttachments'
import type { KoEditorProps } from '../editorProps'
import { whenComposed } from '../engine/composing'
import { characterCount, documentHtml, memoContent, MOST_CHARACTERS, textLength } from '../engine/markup'
import type { MemoSource } from './memoSource'
import { saveEdit, saveFailureText } from './saveMemo'
import { writtenSince } from './writtenSince'

const SENT_SHOWN_MS = 1500

interface Saving {
  props: KoEditorProps
  editor: ShallowRef<Editor | undefined>
  attachments: Attachments
  memoSource: MemoSource
  isMobile: () => boolean
  isTextChanged: () => boolean
  draftName: () => DraftName | undefined
  /** The memo is stored. `rest` was written since the save began. */
  onSaved: (memo: MemoRecord, rest: Fragment | null) => void
}

export function useSaving(saving: Saving) {
  const { props, editor, attachments, memoSource, isMobile, isTextChanged, draftName, onSaved } = saving
  const loading = ref(false)
  const showSentFeedback = ref(false)
  const sentTimer = useTimer()

  function flashSentFeedback() {
    showSentFeedback.value = true
    sentTimer.start(() => (showSentFeedback.value = false), SENT_SHOWN_MS)
  }

  const refuse = (key: string) => snackbarService.error(translate(`koeditor.message.${key}`))

  function store(content: string, length: number): Promise<MemoRecord | Error> {
    const source = isMobile() ? 'mobile' : 'web'
    const memo = { content, source, files: attachments.memoFiles() } as const
    if (props.memo_slug) return saveEdit(memo, { ...props, memo_slug: props.memo_slug })
    return DBUtil.addMemo({ ...memo, memo_from: memoSource.getMemoFrom(length) }, false, draftName())
  }

  /** Answers whether the memo is stored. */
  async function onSubmit(): Promise<boolean> {
    const engine = editor.value
    if (loading.value || !engine) return false
    loading.value = true
    try {
      await whenComposed(engine)
      return await submit(engine)
    } finally {
      loading.value = false
    }
  }

  async function submit(engine: Editor): Promise<boolean> {
    const { doc } = engine.state
    // The editor can't hold all that a memo from elsewhere may: a text that nobody changed stays as it is stored.
    const stored =
      props.memo_slug && !isTextChanged() ? (props.originalContent ?? props.initContent) : undefined
    const content = stored ?? memoContent(documentHtml(doc))
    if (!attachments.areFilesReady.value) {
      attachments.tellWhatIsMissing()
      return false
    }
    const length = characterCount(content)
    if (length > MOST_CHARACTERS) {
      refuse('over_limit')
      return false
    }
    if (!length && !textLength(doc) && !attachments.fileList.value.length) {
      refuse('empty_content')
      engine.commands.focus()
      return false
    }

    const sent = new Set(attachments.fileList.value.map(({ uid }) => uid))
    let saved: MemoRecord | Error
    try {
      saved = await store(content, textLength(doc))
      await whenComposed(engine)
    } catch (error) {
      saved = error as Error
    }
    if (saved instanceof Error) {
      snackbarService.error(saveFailureText(saved, translate))
      return false
    }
    eventTracker.track('memo_editor_send')
    if (!props.memo_slug && useRootStore().is_new_user) useOnboardingStore().setMemoHelpTip('0')
    if (props.isTray) flashSentFeedback()
    if (!props.memo_slug) attachments.takeOut(sent)
    onSaved(saved, writtenSince(doc, engine.state.doc))
    useRootStore().setEditMemoSlug('')
    // A memo that was deleted meanwhile can't be edited: the text has become one of its own.
    const isNew = !props.memo_slug || (!!props.memo_id && saved.id !== props.memo_id)
    if (isNew && !props.isTray) eventBus.emit('newMemoCreated', saved)
    return true
  }

  return { loading, showSentFeedback, onSubmit }
}
