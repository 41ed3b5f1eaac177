import type { Backend } from '../backend'
import { randomCharacters } from '../random'
import { hashPassword } from './passwords'

export interface Account {
  id: number
  /** An e-mail address or a phone number. */
  email: string
  password: string
  name: string
  slug: string
  language: string
  created_at: number
  verifies_new_devices: number
}

/** Signing in with blanks around the address finds the account too. */
export const cleanEmail = (text: string) => text.trim().toLowerCase()

/** An e-mail address, or a mobile number of mainland China. */
export const isAddress = (text: string) => /^([^\s@]+@[^\s@][^\s@.]*\.[^\s@]+|1\d{10})$/.test(text)

export function findAccount({ database }: Backend, email: string): Account | null {
  return database.get<Account>('SELECT * FROM accounts WHERE email = ?', cleanEmail(email))
}

export function accountOf({ database }: Backend, id: number): Account {
  return database.get<Account>('SELECT * FROM accounts WHERE id = ?', id)!
}

export const hasAccount = ({ database }: Backend, id: number): boolean =>
  database.get('SELECT 1 FROM accounts WHERE id = ?', id) !== null

export interface NewAccount {
  email: string
  /** Empty for an account that nobody signs in to by password. */
  password: string
  name: string
  language: string
}

/** Answers the new account's id, or null when the address is taken. */
export async function createAccount(backend: Backend, account: NewAccount): Promise<number | null> {
  const email = cleanEmail(account.email)
  const password = account.password ? await hashPassword(account.password) : ''
  // Looked up after hashing: another request may have taken the address meanwhile.
  if (findAccount(backend, email)) return null
  const slug = randomCharacters(backend, 10, 'abcdefghijkmnpqrstuvwxyz23456789')
  const { id } = backend.database.run(
    'INSERT INTO accounts (id, email, password, name, slug, language, created_at) VALUES (?, ?, ?, ?, ?, ?, ?)',
    [nextAccountId(backend), email, password, account.name, slug, account.language, backend.now()],
  )
  return id
}

/** Devices keep unsent memos under their owner's id, so that of a deleted account is never given out again. */
export function retireAccountId({ database }: Backend, id: number): void {
  database.run(
    `INSERT INTO service_values VALUES ('highest-retired-account', ?1)
     ON CONFLICT DO UPDATE SET value = max(CAST(value AS INTEGER), ?1)`,
    [id],
  )
}

const nextAccountId = ({ database }: Backend): number =>
  database.get<{ id: number }>(
    `SELECT 1 + max(
       coalesce((SELECT max(id) FROM accounts), 0),
       coalesce((SELECT CAST(value AS INTEGER) FROM service_values WHERE name = 'highest-retired-account'), 0)
     ) AS id`,
  )!.id
