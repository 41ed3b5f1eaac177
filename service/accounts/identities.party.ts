/** What a test lets people do at WeChat, Apple and Huawei. `identity` says who they are there. */
import type { Party } from '../simulation/outside'
import { takeTicket } from '../storage/tickets'
import { authorisedAt, bindIdentity } from './identities'
import { BINDING_QR, SIGN_IN_QR, type SignInQr } from './weChat'

const bind: Party['states'][string] = ({ backend, account, move }) => ({
  isBound: bindIdentity(backend, account!.id, {
    party: 'wechat',
    subject: String(move.identity ?? account!.slug),
  }),
})

export const weChatParty: Party = {
  name: 'wechat',
  states: {
    /** The account has been bound for long. */
    bound: bind,
    'scanned-to-bind': (play) =>
      takeTicket(play.backend, BINDING_QR, String(play.account?.id)) ? bind(play) : { isBound: false },
    /** Scans the sign-in code that is shown, or that of `uniqueKey`. */
    'scanned-to-sign-in'({ backend, move }) {
      backend.database.run('UPDATE tickets SET value = ?1 WHERE kind = ?2 AND key = coalesce(?3, key)', [
        JSON.stringify({ subject: String(move.identity) } satisfies SignInQr),
        SIGN_IN_QR,
        move.uniqueKey ? String(move.uniqueKey) : null,
      ])
    },
    'codes-expired'({ backend }) {
      backend.database.run('DELETE FROM tickets WHERE kind IN (?, ?)', [SIGN_IN_QR, BINDING_QR])
    },
    authorised: authorisedAt('wechat'),
  },
}

/** `address` is the one that Apple tells of the person, `nonce` what the client asked with. */
export const appleParty: Party = { name: 'apple', states: { authorised: authorisedAt('apple') } }
export const huaweiParty: Party = { name: 'huawei', states: { authorised: authorisedAt('huawei') } }
