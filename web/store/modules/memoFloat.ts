/** The basket: a few memos that the user has put aside, in their order. Import it by its path: few pages need it. */
import { defineStore } from 'pinia'
import { isText } from '@common/checks'
import { DBUtil, isLive, type MemoRecord } from '@web/data'
import { ApiClient, environment } from '@web/services'
import { asJson, storedValue } from '../pageStorage'
import { applyChanges, isPendingUpdate, type PendingUpdate, withChange } from './basketChanges'

const MOST_FLOAT_MEMOS = 7

/** Nobody waits longer for the basket: what is done meanwhile is sent later. */
const QUIETLY = { silent: true, timeout: 10_000 }

const unsent = storedValue(
  'unsent:basket',
  asJson(isPendingUpdate, () => null),
)

const findAll = (slugs: readonly string[]) => Promise.all(slugs.map((slug) => DBUtil.findMemo(null, slug)))

export const useMemoFloatStore = defineStore('memoFloat', {
  state: () => ({
    /** Also those of memos that no sync has brought yet. */
    slugs: unsent.read()?.memo_slugs ?? [],
    /** The live ones among them. */
    memoList: [] as MemoRecord[],
    pendingUpdate: unsent.read(),
    showMemoFloatModal: false,
    /** How far below the window's top the ball rests; null for the middle. */
    floatPosition: { y: null as number | null },
    isServerListLoaded: false,
    /** Exchanges with the service follow each other, or an older list could arrive last. */
    lastExchange: Promise.resolve(true),
  }),
  persist: {
    pick: ['slugs', 'floatPosition'],
    except: ['getMemos', 'exchange', 'updateLocalData'],
  },
  getters: {
    memoSlugs: (state) => state.memoList.map(({ slug }) => slug),
    /** Whether this memo is in the basket, or would fit. */
    hasRoomFor(): (slug: string) => boolean {
      return (slug) => this.memoSlugs.includes(slug) || this.memoSlugs.length < MOST_FLOAT_MEMOS
    },
  },
  actions: {
    keep(slugs: string[], pendingUpdate: PendingUpdate | null) {
      this.slugs = slugs
      this.pendingUpdate = pendingUpdate
      unsent.write(pendingUpdate)
    },
    updateFloatPosition(y: number) {
      this.floatPosition = { y }
    },

    /** Reads the basket's memos as they are now. */
    async updateLocalData() {
      const { slugs } = this
      const memos = await findAll(slugs)
      if (slugs === this.slugs) this.memoList = memos.filter((memo) => !!memo).filter(isLive)
    },

    /** Makes these memos the basket, here at once and on the service as soon as it can be reached. */
    async updateMemoList(slugs: string[]) {
      const { memoSlugs: shown, memoList } = this
      const unseen = this.slugs.filter((slug) => !shown.includes(slug) && !slugs.includes(slug))
      const pending = withChange(this.pendingUpdate, [...shown, ...unseen], [...slugs, ...unseen])
      this.keep(pending.memo_slugs, pending)
      this.memoList = slugs.flatMap((slug) => memoList.find((memo) => memo.slug === slug) ?? [])
      await this.updateLocalData()
      void this.getMemos()
    },
    async addMemoToFloat(slug: string) {
      if (!this.memoSlugs.includes(slug)) await this.updateMemoList([...this.memoSlugs, slug])
    },
    async removeMemo(slug: string) {
      await this.updateMemoList(this.memoSlugs.filter((other) => other !== slug))
    },

    /** Sends what is unsent and takes over the service's basket. Answers whether both agree now. */
    getMemos(): Promise<boolean> {
      return (this.lastExchange = this.lastExchange
        .then(() => this.exchange())
        .catch((error: unknown) => {
          environment.log.warn('The basket was not synced', error)
          return false
        }))
    },
    async exchange(): Promise<boolean> {
      await this.updateLocalData()
      if (DBUtil.isOffline) return false
      const answer = await ApiClient.get<{ memo_slugs?: unknown[] } | null>('/memo/float/list', {}, QUIETLY)
      if (answer.kind !== 'done') return false
      let slugs = answer.data?.memo_slugs?.filter(isText) ?? []
      const sent = this.pendingUpdate
      if (sent) {
        const wanted = applyChanges(sent, slugs)
        const memos = await findAll(wanted)
        slugs = wanted.filter((_, at) => !memos[at] || isLive(memos[at]))
        const stored = await ApiClient.put('/memo/float/update', { memo_slugs: slugs }, QUIETLY)
        // A change made meanwhile has asked for an exchange of its own.
        if (stored.kind !== 'done' || sent !== this.pendingUpdate) return false
      }
      this.keep(slugs, null)
      this.isServerListLoaded = true
      await this.updateLocalData()
      return true
    },
    /** Before a memo is added: other devices may have filled the basket. Without the service, the one here counts. */
    async ensureServerListLoaded() {
      await (this.isServerListLoaded ? this.updateLocalData() : this.getMemos())
    },

    openMemoFloat() {
      this.showMemoFloatModal = true
      void this.getMemos()
    },
    closeMemoFloat() {
      this.showMemoFloatModal = false
    },
  },
})
