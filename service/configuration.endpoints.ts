import type { Endpoints } from './http/routes'

/** The versions that the feedback form compares with. The local service publishes none newer than the client. */
const BUSINESS_CONFIGURATION: Record<string, object> = { biz_app_version: { clients: {} } }

export const configurationEndpoints: Endpoints = {
  account: {
    'GET /api/v1/biz/config': ({ fields }) =>
      fields
        .text('config_key')
        .split(',')
        .filter((key) => Object.hasOwn(BUSINESS_CONFIGURATION, key))
        .map((key) => ({
          config_key: key,
          platform: fields.text('platform') || 'all',
          config: BUSINESS_CONFIGURATION[key],
          abtest_enabled: false,
          abtest_key: '',
          group_key: '',
        })),
  },
  visitor: {
    'GET /api/v1/app/config': () => ({ register_send_code: 1, sms_captcha_enable: 1 }),
  },
}
