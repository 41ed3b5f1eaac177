import { isNumber, isRecord, isText } from '@common/checks'
import { textDigest } from '@common/service/signature'
import { environment } from '@web/services'
import { asJson, storedValue } from '@web/store'

/**
 * A registration whose answer got lost is sent again, and must not make a second account. The service knows a
 * repeated one by its id, so the same fields keep their id for a while.
 */
interface PendingRequest {
  registration_request_id: string
  signature: string
  /** Epoch milliseconds. */
  created_at: number
}

const KEPT_FOR_MS = 10 * 60 * 1000
const KEY = 'kovra_register_key'

const isPending = (value: unknown): value is PendingRequest | null =>
  isRecord(value) &&
  isText(value.registration_request_id) &&
  isText(value.signature) &&
  isNumber(value.created_at)

const pending = storedValue(
  'kovra_register_request',
  asJson(isPending, () => null),
)

/** Goes with the window: with it, the password among the fields could be guessed from the signature. */
function signingKey(): string {
  const { sessionStorage } = environment
  const key = sessionStorage.getItem(KEY) ?? crypto.getRandomValues(new Uint32Array(4)).join('-')
  sessionStorage.setItem(KEY, key)
  return key
}

export function registrationRequestId(fields: object): string {
  const now = environment.clock.now()
  const signature = textDigest(signingKey() + JSON.stringify(fields))
  const last = pending.read()
  if (last?.signature === signature && now - last.created_at < KEPT_FOR_MS)
    return last.registration_request_id
  const id = environment.random.uuid().toLowerCase()
  pending.write({ registration_request_id: id, signature, created_at: now })
  return id
}

/** The service has answered: whatever is sent next is another registration. */
export const clearRegistrationRequest = (): void => pending.remove()
