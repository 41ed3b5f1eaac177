import { createHmac } from 'node:crypto'
import type { Backend } from '../backend'

const HOUR = 60 * 60
const VALID_SECONDS = 24 * HOUR

/** Clients take every address that ends before this moment for expired already. */
const EARLIEST_END = 1_793_002_773

/**
 * A signed address of a stored object. It stays the same for an hour, so that what is loaded stays cached. It opens
 * nothing once the service has ended: until it starts again, open pages may ask whoever has taken its port.
 */
export function fileAddress(backend: Backend, path: string): string {
  const hour = Math.ceil(backend.now() / HOUR) * HOUR
  const end = Math.max(hour, EARLIEST_END) + VALID_SECONDS
  return `${backend.address}/files/${encodeURI(path)}?Expires=${end}&Signature=${signature(backend, path, end)}`
}

export function isSigned(backend: Backend, path: string, end: number, given: string): boolean {
  return backend.now() <= end && given === signature(backend, path, end)
}

const signature = ({ addressSecret }: Backend, path: string, end: number) =>
  createHmac('sha256', addressSecret).update(`${path}\n${end}`).digest('base64url')
