import { isSecondaryWindowUrl } from '@common/pages/windowRoutes'
import { hasWindowButtons } from '@web/services'
import { defineFeature } from '@web/shell/features'

export default defineFeature({
  start() {
    const isMainWindowOfMac = hasWindowButtons() && !isSecondaryWindowUrl(location.href)
    if (isMainWindowOfMac) void import('./macWidgetSession').then((widget) => widget.syncMacWidgetSession())
  },
})
