import type { TestService } from './service'

async function saveSetting(service: TestService, email: string, type: number, value: string) {
  const { access_token } = await service.signIn(email)
  await service.call('POST', '/api/v1/user_setting', { type, value }, access_token)
}

/** The account has agreed to the terms of AI, as on another device. Call it before its page opens. */
export const consentToAi = (service: TestService, email: string): Promise<void> =>
  saveSetting(service, email, 1013, '1')

/** Sets the account's AI switch, as on another device. */
export const switchAi = (service: TestService, email: string, isOn: boolean): Promise<void> =>
  saveSetting(service, email, 1014, isOn ? '1' : '0')
