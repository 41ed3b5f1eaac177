import { shallowRef, watch, type Ref } from 'vue'
import { DBUtil, type MemoStatBreakdown, type PeriodMemoStats } from '@web/data'
import { newestWins, useBusEvents } from '@web/services'
import { monthDataOf, type SummaryMonthData } from '../periods'

/** A value that is read again and again. It is null until the first answer, and a late answer is dropped. */
function reading<Value>(read: () => Promise<Value>) {
  const value = shallowRef<Value | null>(null)
  const begin = newestWins()
  async function load() {
    const isNewest = begin()
    try {
      const answer = await read()
      if (isNewest()) value.value = answer
    } catch (error) {
      console.error('Statistics could not be read', error)
    }
  }
  return { value, load }
}

/** The figures of the statistics page, read anew after each sync. */
export function useStatistics(month: Readonly<Ref<string>>) {
  const ofMonth = reading<SummaryMonthData>(async () => {
    const asked = month.value
    return monthDataOf(asked, await DBUtil.getMemoCountByMonth(asked))
  })
  const ofYear = reading<PeriodMemoStats>(() => DBUtil.getMemoCountByYear())
  const ofAll = reading<MemoStatBreakdown>(() => DBUtil.getAllMemos())

  // They are answered in turn: what stands on top is asked first.
  const load = () => [ofMonth, ofYear, ofAll].forEach((figures) => void figures.load())
  if (!DBUtil.isSyncing) load()
  useBusEvents({ 'sync-finish': load, 'sync-app-finish': load })
  watch(month, ofMonth.load)

  return { monthStat: ofMonth.value, yearStat: ofYear.value, breakdown: ofAll.value }
}
