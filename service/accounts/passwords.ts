import { randomBytes, scrypt, timingSafeEqual, type ScryptOptions } from 'node:crypto'
import type { Backend } from '../backend'

const COST: ScryptOptions = { N: 2 ** 15, r: 8, p: 1, maxmem: 64 * 1024 * 1024 }
const KEY_BYTES = 32
const LEAST_CHARACTERS = 6

export const isLongEnough = (password: string) => password.length >= LEAST_CHARACTERS

const derive = (password: string, salt: Buffer, options: ScryptOptions) =>
  new Promise<Buffer>((resolve, reject) => {
    scrypt(password, salt, KEY_BYTES, options, (error, key) => (error ? reject(error) : resolve(key)))
  })

/** The text to store in place of a password. It names its cost, so that the cost can rise later. */
export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16)
  const key = await derive(password, salt, COST)
  return ['scrypt', COST.N, COST.r, COST.p, salt.toString('base64url'), key.toString('base64url')].join('$')
}

/** An account stored without a password accepts none. */
export async function isPassword(password: string, stored: string): Promise<boolean> {
  const [kind, N, r, p, salt, key] = stored.split('$')
  if (kind !== 'scrypt' || !salt || !key) return false
  const expected = Buffer.from(key, 'base64url')
  const options = { N: Number(N), r: Number(r), p: Number(p), maxmem: COST.maxmem }
  return timingSafeEqual(await derive(password, Buffer.from(salt, 'base64url'), options), expected)
}

/** Sets a new password. Whoever signed in with the old one has to sign in again, but for one session. */
export async function changePassword(
  { database }: Backend,
  account: number,
  password: string,
  keptSession = 0,
): Promise<void> {
  const stored = await hashPassword(password)
  database.write(() => {
    database.run('UPDATE accounts SET password = ? WHERE id = ?', [stored, account])
    database.run('DELETE FROM sessions WHERE account = ? AND id <> ?', [account, keptSession])
    database.run('DELETE FROM legacy_tokens WHERE account = ?', account)
  })
}
