/** Programs that may ask users for access. They belong to no account, and only tests register one here. */
import { DAY_SECONDS } from '@common/durations'
import type { Backend } from '../backend'
import { putTicket, readTicket } from '../storage/tickets'

export interface Program {
  client_id: string
  client_name: string
  redirect_uris: string[]
}

const REGISTERED_SECONDS = 10 * 365 * DAY_SECONDS

export const findProgram = (backend: Backend, id: string) => readTicket<Program>(backend, 'oauth-client', id)

export const registerProgram = (backend: Backend, program: Program) =>
  putTicket(backend, 'oauth-client', program.client_id, program, REGISTERED_SECONDS)
