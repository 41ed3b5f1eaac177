import { ServiceCode } from '@common/service/answer'
import texts from '@common/texts/services'
import type { ClientEnvironment, PageState } from '../environment'
import type { RequestOptions } from './apiClient'
import { reportFailure } from './failureReport'
import { shouldFinish } from './finishedRefusals'
import type { HttpFailure, HttpRequest } from './http'
import type { FailureReason, Refused } from './outcome'
import { ServiceIsGone } from './tokenGuard'

/** Who calls these endpoints shows their refusals in a place of its own. */
const SHOWN_BY_THE_CALLER = /check_password|login_by_oa_qrcode|notify_memo_progress/

/** Refusals that somebody else acts on: the session, the sync, the sign-in page. */
const HANDLED_ELSEWHERE: readonly number[] = [
  ServiceCode.tokenRejected,
  ServiceCode.tokenExpired,
  ServiceCode.writeConflict,
  ServiceCode.securityCheck,
]

/** Tells the user why the service would not do it. */
export function showRefusal(
  page: PageState,
  refusal: Refused,
  address: string,
  { silent }: RequestOptions,
): void {
  if (silent === true || HANDLED_ELSEWHERE.includes(refusal.code)) return
  if (refusal.code === ServiceCode.aiDisabled) page.showAiDisabled()
  else if (!shouldFinish(refusal) && !SHOWN_BY_THE_CALLER.test(address))
    page.showNotice({ message: refusal.message, type: 'error' })
}

const TEXT_OF: Record<FailureReason, keyof typeof texts.texts> = {
  timeout: 'timeout',
  'no-answer': 'networkError',
  'bad-status': 'requestFailed',
  'not-the-service': 'requestFailed',
  aborted: 'requestFailed',
}

/** Tells the user that the request failed on the way. Answers the text, for callers with a place of their own. */
export function showFailure(
  environment: ClientEnvironment,
  page: PageState,
  failure: HttpFailure,
  request: HttpRequest,
  { silent }: RequestOptions,
): string {
  const text = failure.error instanceof ServiceIsGone ? 'gone' : TEXT_OF[failure.reason]
  const message = texts.texts[text][page.language()]
  if (silent || failure.reason === 'aborted') return message
  if (page.isNetworkDebugOn()) {
    const report = reportFailure(environment, page, failure, request, message)
    page.showAlert({ title: 'Network Debug', html: report.html, button: 'OK' })
    return report.text
  }
  page.showNotice({ message, type: 'error', isClosable: failure.reason === 'no-answer' })
  return message
}
