import { eventTracker } from '@web/services'
import { defineFeature } from '@web/shell/features'
import { openSheet } from '@web/shell/sheets'

export default defineFeature({
  routes: [
    {
      path: '/2025-annual-report',
      alias: ['/2025_annual_report', '/annual-report-2025', '/annual_report_2025'],
      name: 'annual_report',
      component: () => import('./annual-report/LiquidBackground.vue'),
      meta: { requireAuth: true, title: '' },
    },
  ],
  places: { 'home.overlay': { load: () => import('./heatGrid/HeatGridHelp.vue') } },
  mainViews: { stat: () => import('./page/RecordStat.vue') },
  sheets: {
    summary: { load: () => import('./summary/SummarySheet.vue'), staysOpen: true },
    annual_report: { load: () => import('./annual-report/AnnualReportSheet.vue') },
  },
  menuEntries: {
    user: [
      {
        text: 'components.sidebar.userMenu.statistics',
        icon: 'chart',
        order: 10,
        run() {
          eventTracker.track('user_menu_stats')
          openSheet('summary')
        },
      },
    ],
  },
})
