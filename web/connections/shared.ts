import { environment } from '@web/services'
import { translate } from '@web/shell/i18n'

/** Where the service shows itself to browsers and to other programs. */
export const publicAddress = (): string =>
  environment.configuration.webAddress ?? environment.configuration.serviceAddress

export const say = (key: string, values = {}) => translate(`components.sheetPages.mcpClients.${key}`, values)
