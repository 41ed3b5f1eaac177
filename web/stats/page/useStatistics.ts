import { onScopeDispose, shallowReactive, watch, type Ref } from 'vue'
import { DBUtil } from '@web/data'
import { debounce, newestWins, useBusEvents } from '@web/services'
import { monthDataOf } from '../periods'

/** Another window that is filled for the first time tells of changes more often than that. */
const CHANGES_END_MS = 1000

/** Figures that are read again and again. */
export interface Reading<Figures> {
  /** Null until the first answer, and after a failure: older ones would pass for the present ones. */
  figures: Figures | null
  hasFailed: boolean
  load(): Promise<void>
}

function createReading<Figures>(read: () => Promise<Figures>): Reading<Figures> {
  const begin = newestWins()
  const reading = shallowReactive<Reading<Figures>>({
    figures: null,
    hasFailed: false,
    async load() {
      const isNewest = begin()
      reading.hasFailed = false
      const figures = await read().catch((error: unknown) => {
        console.error('Statistics could not be read', error)
        return null
      })
      if (isNewest()) Object.assign(reading, { figures, hasFailed: figures === null })
    },
  })
  return reading
}

/** The figures of the statistics page, read anew after each sync, and after what other windows write. */
export function useStatistics(month: Readonly<Ref<string>>) {
  const ofMonth = createReading(async () => {
    const asked = month.value
    return monthDataOf(asked, await DBUtil.getMemoCountByMonth(asked))
  })
  const ofYear = createReading(() => DBUtil.getMemoCountByYear())
  const ofAll = createReading(() => DBUtil.getAllMemos())
  const ofTags = createReading(() => DBUtil.readTags())

  // They are answered in turn: what stands on top is asked first.
  const load = () => [ofMonth, ofYear, ofAll, ofTags].forEach((reading) => void reading.load())
  if (!DBUtil.isSyncing) load()
  const loadSoon = debounce(load, CHANGES_END_MS)
  onScopeDispose(loadSoon.cancel)
  useBusEvents({ 'sync-finish': load, 'sync-app-finish': load, 'memo-list-updated': () => loadSoon() })
  watch(month, () => ofMonth.load())

  return { ofMonth, ofYear, ofAll, ofTags }
}
