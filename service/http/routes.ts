import type { Language } from '@common/texts/define'
import type { Session } from '../accounts/sessions'
import type { Backend } from '../backend'
import type { ServiceRequest } from './exchange'
import type { Fields } from './fields'

/** One request to an endpoint. */
export interface Call {
  backend: Backend
  fields: Fields
  /** The parts of the path that the route names: `/memo/:slug` gives `slug`. */
  path: Record<string, string>
  request: ServiceRequest
  /** In which language the user reads the answer. */
  language: Language
}

/** A request of someone who has signed in. */
export interface AccountCall extends Call {
  session: Session
}

export type Handler<Kind extends Call> = (call: Kind) => unknown

/**
 * The endpoints of one subject, by method and path: `'GET /api/v1/tag/tree'`. A handler returns the data, or
 * one of the answers of `answers.ts`. A slash at a path's end makes no difference.
 */
export interface Endpoints {
  account?: Record<string, Handler<AccountCall>>
  /** For those who have not signed in. */
  visitor?: Record<string, Handler<Call>>
  /** Neither signed in nor signed: these check a signature of their own. */
  bare?: Record<string, Handler<Call>>
  /** Those of the above that take whole files, and who may send one: that is asked before it is read. */
  uploads?: Record<string, MayUpload>
}

export type MayUpload = (call: Pick<Call, 'backend' | 'path' | 'request'>) => boolean

interface Route {
  access: 'account' | 'visitor' | 'bare'
  mayUpload?: MayUpload
  segments: readonly string[]
  handler: Handler<AccountCall>
}

export interface MatchedRoute extends Route {
  path: Record<string, string>
}

/** Finds the endpoint of a request. A path without names wins over one with them. */
export function createRouter(
  subjects: readonly Endpoints[],
): (method: string, path: string) => MatchedRoute | null {
  const exact = new Map<string, Route>()
  const patterns = new Map<string, Route[]>()
  const claimed = new Set<string>()
  for (const subject of subjects)
    for (const access of ['account', 'visitor', 'bare'] as const)
      for (const [key, handler] of Object.entries(subject[access] ?? {})) {
        const [method = '', path = ''] = key.split(' ')
        const segments = segmentsOf(path)
        // Two patterns that differ only in their names are the same route.
        const shape = `${method} ${segments.map((segment) => segment.replace(/^:.*/, ':')).join('/')}`
        if (claimed.has(shape)) throw new Error(`Two endpoints claim ${key}`)
        claimed.add(shape)
        const mayUpload = subject.uploads?.[key]
        const route: Route = { access, mayUpload, segments, handler: handler as Handler<AccountCall> }
        if (!path.includes(':')) exact.set(`${method} ${segments.join('/')}`, route)
        else {
          const size = `${method} ${segments.length}`
          patterns.set(size, [...(patterns.get(size) ?? []), route])
        }
      }

  return (method, path) => {
    const segments = segmentsOf(path)
    const route = exact.get(`${method} ${segments.join('/')}`)
    if (route) return { ...route, path: {} }
    for (const candidate of patterns.get(`${method} ${segments.length}`) ?? []) {
      const names = matchSegments(candidate.segments, segments)
      if (names) return { ...candidate, path: names }
    }
    return null
  }
}

const segmentsOf = (path: string) =>
  path
    .replace(/(?<!\/)\/+$/, '')
    .split('/')
    .slice(1)

function matchSegments(
  pattern: readonly string[],
  segments: readonly string[],
): Record<string, string> | null {
  const names: Record<string, string> = {}
  for (const [index, expected] of pattern.entries()) {
    const actual = segments[index]!
    if (expected.startsWith(':')) names[expected.slice(1)] = decodeSegment(actual)
    else if (expected !== actual) return null
  }
  return names
}

function decodeSegment(segment: string): string {
  try {
    return decodeURIComponent(segment)
  } catch {
    return segment
  }
}
