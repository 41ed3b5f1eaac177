/*
 * Plays the user's phone in the WeChat binding: each named state moves the account's stored login
 * to one status, which the client finds at its next poll. A login must have been started first, or
 * the move throws.
 */
import type { Party } from '../../simulation/outside'
import { saveWeixin, weixinOf, type WeixinLogin } from './login'

const leadsTo =
  (status: WeixinLogin['status']): Party['states'][string] =>
  ({ backend, account, move }) => {
    const { login } = weixinOf(backend, account!.id)
    if (!login) throw new Error('Nobody is binding the agent to WeChat')
    // The code becomes a string because it is compared strictly with typed text.
    saveWeixin(backend, account!.id, {
      login: { ...login, status, code: String(move.code ?? '1234') },
      boundAt: status === 'confirmed' ? backend.now() : undefined,
    })
    return {}
  }

/** What happens on the phone of a user who binds the agent. */
export const agentWeixinParty: Party = {
  name: 'wechat',
  states: {
    agent_scanned: leadsTo('scanned'),
    agent_needs_code: leadsTo('need_verifycode'),
    agent_confirmed: leadsTo('confirmed'),
    agent_expired: leadsTo('expired'),
    agent_failed: leadsTo('failed'),
  },
}
