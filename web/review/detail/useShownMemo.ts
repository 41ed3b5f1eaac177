/** The one memo of a view, with those that it links to and those linking to it, kept current. */
import { type InjectionKey, provide, type Ref, shallowRef, watch } from 'vue'
import { useI18n } from 'vue-i18n'
import { isRecord } from '@common/checks'
import { getTz } from '@common/dates'
import { DBUtil, isLive, isLocalSlug, memoFromService, type MemoRecord } from '@web/data'
import { useSnackbar, useWriting } from '@web/kit'
import type { ThreadView } from '@web/memo'
import { ApiClient, environment, newestWins, servicePath, useBusEvents } from '@web/services'

export interface CardHost {
  /** Somebody writes in one of the cards. */
  isWriting: Readonly<Ref<boolean>>
  open: (slug: string, view: ThreadView) => void
}
export const cardHost: InjectionKey<CardHost> = Symbol('card host')

type Absence = 'missing' | 'failed'

const findMemo = async (slug: string) =>
  (await DBUtil.getMemo(slug, true)) ?? (await DBUtil.getMemoByFakeSlug(slug, true))

/** The local database comes first, whatever a link asks for: it may hold an edit that the service doesn't know. */
async function readMemo(slug: string): Promise<MemoRecord | Absence> {
  const stored = await findMemo(slug)
  if (stored || isLocalSlug(slug)) return stored ?? 'missing'
  const now = environment.clock.now()
  const outcome = await ApiClient.get(servicePath`/memo/${slug}`, { tz: getTz(now) }, { silent: true })
  if (outcome.kind === 'failed') return 'failed'
  const record = outcome.kind === 'done' && isRecord(outcome.data) ? outcome.data : {}
  const memo = memoFromService(record, now)
  if (!memo) return 'missing'
  const linked = [record.linked_memos, record.backlinked_memos].flat()
  await DBUtil.bringMemos([memo, ...linked.flatMap((other) => memoFromService(other, now) ?? [])])
  return (await findMemo(slug)) ?? memo
}

/** `onOpen` hears that a card leads to another memo, unless one is being edited. */
export function useShownMemo(onOpen: CardHost['open']) {
  const { t } = useI18n()
  const memo = shallowRef<MemoRecord | null>(null)
  /** Why there is no memo; null while it is being read. */
  const absence = shallowRef<Absence | null>(null)
  const isWriting = useWriting()
  const beginReading = newestWins()
  let wanted = ''

  async function read() {
    const isNewest = beginReading()
    const found = await readMemo(wanted)
    if (!isNewest()) return
    if (typeof found === 'string' || !isLive(found)) {
      // No card is taken away under the user's hands, or for want of a connection.
      if (isWriting.value || (found === 'failed' && memo.value)) return
      absence.value = found === 'failed' ? 'failed' : 'missing'
      memo.value = null
      return
    }
    absence.value = null
    memo.value = {
      ...found,
      linked_memos: found.linked_memos?.filter(isLive) ?? [],
      backlinked_memos: found.backlinked_memos?.filter(isLive) ?? [],
    }
  }

  function loadMemo(slug: string) {
    wanted = slug
    memo.value = null
    absence.value = null
    void read()
  }

  /** Tells the user when the view can't go on to another memo now. */
  function mayLeave(): boolean {
    if (isWriting.value) useSnackbar().info(t('memoDetail.editing'))
    return !isWriting.value
  }

  provide(cardHost, { isWriting, open: (slug, view) => mayLeave() && onOpen(slug, view) })

  const refresh = () => void read()
  useBusEvents({
    'memo-updated': refresh,
    'many-memos-updated': refresh,
    'memo-deleted': refresh,
    'memo-delete-undone': refresh,
    'sync-finish': refresh,
    online: refresh,
  })
  // The memo may be gone since.
  watch(isWriting, refresh)

  return { memo, absence, isWriting, loadMemo, mayLeave, refresh }
}
