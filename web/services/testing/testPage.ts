import type { User } from '@common/service/answer'
import { languageOf } from '@common/texts/define'
import type { ApiEnvironment, Notice, PageState } from '../environment'

/** A page without views: it keeps what the services tell it, for the test to look at. */
export interface TestPage extends PageState {
  notices: Notice[]
  alerts: { title: string; html: string; button: string }[]
  endedBecause: string[]
  preferences: Record<string, unknown>
}

export function createTestPage(user: Partial<User> | null = null): TestPage {
  let signedIn = user && ({ id: 1, language: 'en', ...user } as User)
  let environment: ApiEnvironment = 'prod'
  const page: TestPage = {
    notices: [],
    alerts: [],
    endedBecause: [],
    preferences: {},
    user: () => signedIn,
    language: () => languageOf(signedIn?.language) ?? 'en',
    apiEnvironment: () => environment,
    setApiEnvironment: (next) => void (environment = next),
    updateUser: (changes) => void (signedIn = { ...signedIn, ...changes } as User),
    forgetUser: () => void (signedIn = null),
    endSession: (reason) => {
      signedIn = null
      page.endedBecause.push(reason)
    },
    preference: (name) => page.preferences[name],
    isNetworkDebugOn: () => page.preferences.networkDebug === true,
    showNotice: (notice) => void page.notices.push(notice),
    showAlert: (alert) => void page.alerts.push(alert),
    showAiDisabled: () => void page.notices.push({ type: 'info', message: 'AI is switched off' }),
  }
  return page
}
