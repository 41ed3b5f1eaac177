/*
 * Lists the sessions of an account as its devices, and signs out one, all others or all of them. A
 * device is a row of `sessions`, so signing it out means deleting that row. The revoking endpoints
 * differ only in the condition that they pass to one shared function.
 */
import { wallClock } from '@common/dates'
import serviceTexts from '@common/texts/service'
import { confirm } from '../http/answers'
import type { AccountCall, Endpoints } from '../http/routes'
import { deviceOf, type Session } from './sessions'

/** Signs devices out: a condition on their sessions, with its value. */
function endSessions({ backend, session, language }: AccountCall, condition: string, value: number) {
  // `condition` becomes part of the SQL, so it has to be a fixed text; only `value` is bound. As
  // the account is always checked, the id of somebody else's session deletes nothing, and the
  // answer is the same confirmation.
  backend.database.run(`DELETE FROM sessions WHERE account = ? AND ${condition}`, [session.account, value])
  return confirm(serviceTexts.texts.account.signedOut[language])
}

export const deviceEndpoints: Endpoints = {
  account: {
    'GET /api/v2/login_device': ({ backend, session, request }) => {
      // A session that was handed over in a link has never said which device has it.
      const { model, platform } = deviceOf(request)
      // Runs before the list is read, so that this device appears in it by name. In SQL `||` joins
      // texts and binds tighter than `=`: the row is filled only while both columns are empty.
      backend.database.run(
        "UPDATE sessions SET device_model = ?, platform = ? WHERE id = ? AND device_model || platform = ''",
        [model, platform, session.id],
      )
      const devices = backend.database.all<Omit<Session, 'language'>>(
        'SELECT * FROM sessions WHERE account = ? AND refresh_expires_at > ? ORDER BY created_at DESC, id DESC',
        [session.account, backend.now()],
      )
      return {
        current_token_id: String(session.id),
        devices: devices.map(({ id, device_model, platform, created_at }) => ({
          token_id: String(id),
          device_model,
          platform,
          created_at: wallClock(created_at, session.utc_offset),
          is_current: id === session.id,
        })),
      }
    },
    'POST /api/v2/login_device/revoke': (call) =>
      endSessions(call, 'id = ?', call.fields.integer('token_id') ?? 0),
    'POST /api/v2/login_device/revoke_others': (call) => endSessions(call, 'id <> ?', call.session.id),
    'POST /api/v2/login_device/revoke_all': (call) => endSessions(call, 'id > ?', 0),
  },
}
