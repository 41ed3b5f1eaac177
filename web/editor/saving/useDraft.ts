/**
 * What is unsaved in one editor. It outlives the editor and the page: the text in local storage, the files that came
 * with it in the database.
 */
import { onScopeDispose, watch } from 'vue'
import { DBUtil, type DraftName, type MemoFile } from '@web/data'
import { environment, useListener } from '@web/services'
import { pageStorage } from '@web/store'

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
}

interface KeptDraft {
  files: MemoFile[]
  /** The text became a memo already: the client was killed before the draft was gone. */
  isStored: boolean
}

export function useDraft({ key = '', isNewMemo, text, files }: Draft) {
  /** Holds the id of a new memo's draft. The database notes it when the memo is stored. */
  const idKey = `draft_id:${key}`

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
    if (timer === undefined) return
    const savesFiles = areFilesChanged
    forget()
    writeText()
    if (savesFiles) await saveFiles(files)
  }
  useListener(window, 'pagehide', flush)
  useListener(document, 'visibilitychange', flush)
  onScopeDispose(flush)

  function writeText() {
    const html = text()
    // The id goes first: under that of a stored memo, a new text would be taken for it.
    if (html !== null) giveId()
    pageStorage.set(key, html)
  }
  function giveId() {
    if (isNewMemo && !pageStorage.get(idKey)) pageStorage.set(idKey, environment.random.uuid())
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
      if (kept !== null) giveId()
      return kept
    },

    /** The text is not what it was. */
    change,

    /** Looks for what an earlier editor left in the database. */
    restore(show: (kept: KeptDraft) => void) {
      if (!key) return
      // An edit that was discarded left its files behind.
      if (!isNewMemo && pageStorage.get(key) === null) return void saveFiles(() => [])
      restored = DBUtil.getDraft(key).then((draft) => {
        const id = pageStorage.get(idKey)
        if (draft) show({ files: draft.files, isStored: !!id && id === draft.storedId })
      })
      restored.catch((error: unknown) => console.warn('A draft could not be read', error))
    },

    /** What the database calls the draft of a new memo. */
    name: (): DraftName | undefined =>
      key && isNewMemo ? { key, id: pageStorage.get(idKey) ?? undefined } : undefined,

    deleteDraft() {
      forget()
      if (!key) return
      pageStorage.remove(key)
      pageStorage.remove(idKey)
      void saveFiles(() => [])
    },
  }
}
