/*
 * Holds the state of the summary and reads it anew when its handlers change the tab, the day or
 * the year. A handler sets its fields first and then calls load, which fetches the stats together
 * with the counts of the active tab alone. The years on offer start at the first day with stats
 * once a load has found one, and at the account's creation until then. When loads overlap, one
 * that is no longer the newest sets no more state.
 */
import { computed, ref, shallowRef } from 'vue'
import { currentDay } from '@common/dates'
import { DBUtil } from '@web/data'
import { newestWins } from '@web/services'
import { useRootStore } from '@web/store'
import { monthDataOf, monthsOf, yearDataOf, yearsSince } from '../periods'
import type { SummaryMonthData, SummaryYearData } from '../periods'

/** What the summary shows. It reads when it is told to: an open sheet does not change under the user's eyes. */
export function useSummary() {
  const root = useRootStore()
  const activeTab = ref<'month' | 'year'>('month')
  const defaultYear = ref('')
  const activeDay = ref('')
  const firstDay = ref<string>()
  /** Null while they are being read. */
  const monthData = shallowRef<SummaryMonthData[] | null>(null)
  const yearData = shallowRef<SummaryYearData[] | null>(null)
  const hasFailed = ref(false)

  const monthArray = computed(() => monthsOf(defaultYear.value, Date.now()))
  const yearOptions = computed(() => yearsSince(firstDay.value ?? root.me?.created_at, Date.now()))

  const readMonths = () =>
    Promise.all(
      monthArray.value.map(async (month) => monthDataOf(month, await DBUtil.getMemoCountByMonth(month))),
    )
  const readYears = () =>
    Promise.all(
      yearsSince(root.me?.created_at, Date.now()).map(async (year) =>
        yearDataOf(year, await DBUtil.getMemoCountByYear(year)),
      ),
    )

  const begin = newestWins()
  async function load() {
    const isNewest = begin()
    // Both are emptied, so the tab that is not being read stays null until a load for it succeeds.
    monthData.value = yearData.value = null
    hasFailed.value = false
    try {
      const [{ stats }, months, years] = await Promise.all([
        DBUtil.getStats(),
        activeTab.value === 'month' ? readMonths() : null,
        activeTab.value === 'year' ? readYears() : null,
      ])
      if (!isNewest()) return
      // Days with a count of zero are dropped. If none is left this is undefined, and yearOptions
      // falls back on created_at.
      firstDay.value = Object.keys(stats)
        .filter((day) => stats[day])
        .sort()[0]
      monthData.value = months
      yearData.value = years
    } catch (error) {
      console.error('The summary could not be read', error)
      if (isNewest()) hasFailed.value = true
    }
  }

  return {
    activeTab,
    defaultYear,
    activeDay,
    monthArray,
    yearOptions,
    monthData,
    yearData,
    hasFailed,
    load,

    /** Shows the months of a day's year, of the present one without a day. */
    showDay(day: string) {
      activeTab.value = 'month'
      activeDay.value = /^\d{4}-\d\d-\d\d$/.test(day) ? day : ''
      // Has to be set before load, which reads monthArray at once. "2024-03-09" gives "2024"; text
      // of another form gives the present year.
      defaultYear.value = (activeDay.value || currentDay(Date.now())).slice(0, 4)
      void load()
    },
    handleChangeTab(tab: 'month' | 'year') {
      activeTab.value = tab
      void load()
    },
    handleYearSelect(year: string) {
      if (year === defaultYear.value) return
      activeDay.value = ''
      defaultYear.value = year
      void load()
    },
  }
}
