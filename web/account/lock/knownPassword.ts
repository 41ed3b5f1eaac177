/**
 * The account's password as this device last heard it, for a lock that is opened where the service can't be asked: a
 * slow salted hash, which leaves with the account.
 */
import { scryptAsync } from '@noble/hashes/scrypt.js'
import { bytesToHex, hexToBytes, randomBytes } from '@noble/hashes/utils.js'
import { asText, storedValue, useRootStore } from '@web/store'

/** As the service hashes it. */
const COST = { N: 2 ** 15, r: 8, p: 1, dkLen: 32 }
const SALT_BYTES = 16

const stored = storedValue('lock_password', asText())

const hash = async (password: string, salt: Uint8Array) =>
  `${bytesToHex(salt)}$${bytesToHex(await scryptAsync(password.trim(), salt, COST))}`

/** The service has just accepted this password. */
export async function rememberPassword(password: string): Promise<void> {
  const user = useRootStore().me?.id
  const known = await hash(password, randomBytes(SALT_BYTES))
  // Signed out meanwhile.
  if (useRootStore().me?.id === user) stored.write(known)
}

export async function isRememberedPassword(password: string): Promise<boolean> {
  const known = stored.read()
  const salt = known?.split('$')[0]
  return Boolean(salt) && known === (await hash(password, hexToBytes(salt!)))
}

/** The service refuses this one: it was changed on another device. */
export async function forgetRefusedPassword(password: string): Promise<void> {
  if (await isRememberedPassword(password)) stored.remove()
}
