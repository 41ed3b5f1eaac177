import { ref, shallowRef } from 'vue'
import { isRecord } from '@common/checks'
import { REPORT_YEAR, type AnnualReportData, type ReportStatus } from '@common/service/annualReport'
import { ApiClient } from '@web/services'
import { useRootStore } from '@web/store'
import { readReport, statusOf } from './readReport'

const AGREED_YEAR = { year: REPORT_YEAR, privacy_agreed: 1 }

/** What the service says about the user's report. It is asked once at each opening. */
export function useAnnualReport() {
  const day = ref(1)
  const reportStatus = ref<ReportStatus>('eligible')
  const isLoading = ref(true)
  const hasFailed = ref(false)
  const showSuccessDialog = ref(false)
  const reportData = shallowRef<AnnualReportData | null>(null)

  async function loadStatus() {
    isLoading.value = true
    const outcome = await ApiClient.get('/annual_report/status')
    const state = outcome.kind === 'done' && isRecord(outcome.data) ? outcome.data : null
    hasFailed.value = !state
    isLoading.value = false
    if (!state) return
    const { days_since_register } = state
    if (typeof days_since_register === 'number') day.value = days_since_register
    reportStatus.value = statusOf(state)
  }
  void useRootStore().getUser()
  void loadStatus()

  /** Answers whether there is a report to show now. */
  async function loadReport(): Promise<boolean> {
    isLoading.value = true
    const outcome = await ApiClient.get('/annual_report/detail', AGREED_YEAR)
    isLoading.value = false
    reportData.value = outcome.kind === 'done' ? readReport(outcome.data) : null
    if (!reportData.value && outcome.kind !== 'failed' && isRecord(outcome.data))
      reportStatus.value = statusOf(outcome.data)
    return reportData.value !== null
  }

  async function reserveAnnualReport() {
    const outcome = await ApiClient.post('/annual_report/reserve', AGREED_YEAR)
    if (outcome.kind !== 'done') return
    showSuccessDialog.value = true
    reportStatus.value = 'reserved'
  }

  return {
    day,
    reportStatus,
    isLoading,
    hasFailed,
    showSuccessDialog,
    reportData,
    loadStatus,
    loadReport,
    reserveAnnualReport,
  }
}
