/*
 * Wraps endpoint handlers so that they run only while the account's AI setting is on. The setting
 * is read again at each call, so a change counts from the next request on.
 */
import { ServiceCode } from '@common/service/answer'
import texts from '@common/texts/aiGate'
import type { Backend } from '../backend'
import { refuse } from '../http/answers'
import type { AccountCall, Handler } from '../http/routes'

const AI_MASTER = 1014

/** On, until the user switches it off. */
export function isAiEnabled({ database }: Backend, account: number): boolean {
  const sql = 'SELECT value FROM settings WHERE account = ? AND type = ?'
  const setting = database.get<{ value: string }>(sql, [account, AI_MASTER])
  // No row means on. The stored JSON may be the number 1 or the text "1", as both become '1' here;
  // 0 and true count as off.
  return !setting || String(JSON.parse(setting.value)) === '1'
}

type Handlers = Record<string, Handler<AccountCall>>

/** These endpoints refuse while the user has switched AI off: `account: behindAiSwitch({ 'GET …': … })`. */
export const behindAiSwitch = (handlers: Handlers): Handlers =>
  Object.fromEntries(
    Object.entries(handlers).map(([route, handler]) => [
      route,
      (call: AccountCall) =>
        isAiEnabled(call.backend, call.session.account)
          ? handler(call)
          : refuse(texts.texts.disabledSnackbar[call.language], ServiceCode.aiDisabled),
    ]),
  )
