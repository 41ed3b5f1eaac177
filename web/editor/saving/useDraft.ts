/**
 * What is unsaved in one editor. It outlives the editor and the page: the text in local storage, the files that came
 * with it in the database.
 */
import { nextTick, onScopeDispose, watch } from 'vue'
import { noteDraftChange } from '@web/content/text/memoDrafts'
import { DBUtil, type DraftName, type MemoFile } from '@web/data'
import { environment, useListener } from '@web/services'
import { pageStorage } from '@web/store'
import { noteDraftBase } from './draftBase'

/** Writing takes as long as many keys: it waits until the last of some quick ones is on the screen. */
const WRITTEN_AFTER_MS = 100

interface Draft {
  /** Where the text is kept. Without a key nothing is. */
  key: string | undefined
  isNewMemo: boolean
  /** As HTML; null while nothing is unsaved. */
  text: () => string | null
  /** Files that no memo has yet. */
  files: () => MemoFile[]
  /** What the text takes the place of, where it is that of a memo. */
  replaces?: () => string
  /** Another tab showed the same text and has sent it: it has no place here any more. */
  onSentElsewhere?: () => void
  /** The same edit was written on in another window. */
  onWrittenElsewhere?: (html: string) => void
  /** Another window ended the edit. Answers whether the memo holds now what this editor shows. */
  isStored?: () => Promise<boolean>
}

interface KeptDraft {
  files: MemoFile[]
  /** The text became a memo already: the client was killed before the draft was gone. */
  isStored: boolean
  /** Takes out the texts that were sent and did not become memos, as HTML: the client was killed before that. */
  takeUnsent(): string[]
}

/** A text that is on its way to be a memo. */
export interface SentDraft {
  /** What the database calls it. */
  name: DraftName | undefined
  /** It is a memo now, or back in its editor. */
  end(): void
}

export function useDraft(draft: Draft) {
  const { key = '', isNewMemo, text, files, replaces, onSentElsewhere } = draft
  /** Holds the id of a new memo's draft. The database notes it when the memo is stored. */
  const idKey = `draft_id:${key}`
  /** Before the time and the id of a text that was sent. */
  const sentPrefix = `${key}:sent:`

  let timer: number | undefined
  let areFilesChanged = false

  function change() {
    if (key) timer ??= window.setTimeout(flush, WRITTEN_AFTER_MS)
  }
  function forget() {
    window.clearTimeout(timer)
    timer = undefined
    areFilesChanged = false
  }
  async function flush(): Promise<void> {
    if (timer === undefined && !isTakenAway()) return
    const savesFiles = areFilesChanged
    forget()
    writeText()
    if (savesFiles) await saveFiles(files)
  }
  /** Another editor of the same memo ended its draft, and with it what is still unsaved in this one. */
  const isTakenAway = () => !isNewMemo && known !== null && pageStorage.get(key) === null
  onScopeDispose(
    pageStorage.onOtherWindowChange((name) => {
      if (name === key && !isNewMemo) void followOthers()
      if (knownId && name?.startsWith(sentPrefix) && name.endsWith(knownId)) void leaveWhenSent(knownId)
    }),
  )
  useListener(window, 'pagehide', flush)
  useListener(document, 'visibilitychange', flush)
  onScopeDispose(flush)

  /**
   * An edit of a memo is one text in all windows. Only one of them is typed in at a time, and what is new here is about to
   * be written.
   */
  async function followOthers() {
    const kept = pageStorage.get(key)
    if (kept !== null && kept !== known && timer === undefined) {
      draft.onWrittenElsewhere?.(kept)
      known = kept
      // It need not be written again, which could take away what the other has written since.
      forget()
    } else if (isTakenAway()) {
      known = null
      if (!(await draft.isStored?.())) change()
    }
  }

  /** The text under the key as this editor knows it. Another tab of the browser may write there too. */
  let known: string | null = null
  /** The id of that text. */
  let knownId: string | null = null

  async function leaveWhenSent(id: string) {
    const { storedIds = [] } = (await DBUtil.getDraft(key)) ?? {}
    // Whoever has written on here has another text.
    if (!storedIds.includes(id) || id !== knownId || timer !== undefined) return
    known = knownId = null
    onSentElsewhere?.()
    await nextTick()
    // The files under the key are those of the other tab's next memo.
    forget()
  }

  function writeText() {
    const html = text()
    if (isNewMemo && !keepOthers(html)) return
    // The id goes first: under that of a stored memo, a new text would be taken for it.
    knownId = html === null ? null : giveId()
    pageStorage.set(key, html)
    // The next text begins at another time.
    if (html === null) pageStorage.remove(idKey)
    if (replaces) noteDraftBase(key, html === null ? null : replaces())
    const isOther = (html === null) !== (known === null)
    known = pageStorage.get(key)
    if (isOther) noteDraftChange(key)
  }
  /** Puts the text of another tab aside, where the next editor finds it. False when there is nothing to write then. */
  function keepOthers(html: string | null): boolean {
    const stored = pageStorage.get(key)
    if (stored === known) return true
    // The other tab may have put ours aside before.
    for (const name of sentKeys()) if (pageStorage.get(name) === known) pageStorage.remove(name)
    if (stored === null) return true
    if (html === null) return false
    pageStorage.move(key, `${sentPrefix}${environment.clock.now()}:${giveId()}`)
    pageStorage.remove(idKey)
    return true
  }
  function giveId(): string | null {
    if (!isNewMemo) return null
    const id = pageStorage.get(idKey) ?? `${environment.clock.now()}.${environment.random.uuid()}`
    pageStorage.set(idKey, id)
    return id
  }

  const sentKeys = () =>
    pageStorage
      .keys()
      .filter((name) => name.startsWith(sentPrefix))
      .sort()
  function takeOut(sent: readonly string[], storedIds: readonly string[]): string[] {
    return sent.flatMap((name) => {
      const text = pageStorage.get(name)
      pageStorage.remove(name)
      return text && !storedIds.some((id) => name.endsWith(id)) ? [text] : []
    })
  }

  /** The list is complete once the files of an earlier editor are back. */
  let restored: Promise<void> | undefined
  async function saveFiles(list: () => MemoFile[]) {
    try {
      await restored
      await DBUtil.saveDraftFiles(key, list())
    } catch (error) {
      console.warn('The files of a draft were not kept', error)
    }
  }
  const namesOfFiles = () => files().map(({ id, name, seconds }) => `${id} ${name} ${seconds}`)
  watch(
    () => namesOfFiles().join('\n'),
    () => {
      areFilesChanged = true
      change()
    },
  )

  return {
    /** Writes at once what is waiting. */
    flush,

    read(): string | null {
      void flush()
      const kept = key ? pageStorage.get(key) : null
      knownId = kept === null ? null : giveId()
      known = kept
      return kept
    },

    /** The text is not what it was. */
    change,

    /** Looks for what an earlier editor left in the database. */
    restore(show: (kept: KeptDraft) => void) {
      if (!key) return
      // An edit that was discarded left its files behind.
      if (!isNewMemo && pageStorage.get(key) === null) return void saveFiles(() => [])
      // Before the database is asked: its answer waits until the memos that others are storing are there.
      const sent = sentKeys()
      restored = DBUtil.getDraft(key).then(({ files = [], storedIds = [] } = { key, files: [] }) => {
        const id = pageStorage.get(idKey)
        show({ files, isStored: !!id && storedIds.includes(id), takeUnsent: () => takeOut(sent, storedIds) })
      })
      restored.catch((error: unknown) => console.warn('A draft could not be read', error))
    },

    /** Takes out what was sent and came to nothing, and what another tab has put aside, as HTML. */
    async takeUnsent(): Promise<string[]> {
      const sent = sentKeys()
      return sent.length ? takeOut(sent, (await DBUtil.getDraft(key))?.storedIds ?? []) : []
    },

    /** The text of a new memo is about to be stored. Until then it is kept apart from the next one. */
    send(html: string): SentDraft {
      if (key && isNewMemo) keepOthers(html)
      const id = key && giveId()
      if (!id) return { name: undefined, end: () => {} }
      const sentKey = `${sentPrefix}${environment.clock.now()}:${id}`
      pageStorage.set(sentKey, html)
      pageStorage.remove(key)
      pageStorage.remove(idKey)
      known = knownId = null
      return {
        name: { key, id, begunAt: Number(id.split('.')[0]) || undefined },
        end() {
          pageStorage.remove(sentKey)
          // Storing the memo has removed the files of all that is unsent.
          if (!files().length) return
          areFilesChanged = true
          change()
        },
      }
    },

    deleteDraft() {
      forget()
      known = null
      if (!key) return
      pageStorage.remove(key)
      pageStorage.remove(idKey)
      if (replaces) noteDraftBase(key, null)
      noteDraftChange(key)
      void saveFiles(() => [])
    },
  }
}
