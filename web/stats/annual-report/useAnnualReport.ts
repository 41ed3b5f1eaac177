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
  const showSuccessDialog = ref(false)
  const reportData = shallowRef<AnnualReportData | null>(null)

  void useRootStore().getUser()
  void ApiClient.get('/annual_report/status').then((outcome) => {
    if (outcome.kind !== 'done' || !isRecord(outcome.data)) return
    const { days_since_register } = outcome.data
    if (typeof days_since_register === 'number') day.value = days_since_register
    reportStatus.value = statusOf(outcome.data)
    isLoading.value = false
  })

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

  return { day, reportStatus, isLoading, showSuccessDialog, reportData, loadReport, reserveAnnualReport }
}
