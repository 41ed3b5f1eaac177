/*
 * Lets a test register a program, which `findProgram` then finds by `client_id`.
 */
import type { Controls } from '../control/controls'
import { type Program, registerProgram } from './programs'

export const connectionControls: Controls = {
  'POST programs': ({ backend, body }) => (registerProgram(backend, body as Program), {}),
}
