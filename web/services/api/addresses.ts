import type { PageConfiguration } from '@common/pages/configuration'
import type { ApiEnvironment } from '../environment'

/** The environment that a name stands for here: a trial environment without an address is the service itself. */
export const serviceEnvironment = (
  { trialAddresses }: PageConfiguration,
  environment: ApiEnvironment,
): ApiEnvironment => (environment !== 'prod' && trialAddresses?.[environment] ? environment : 'prod')

/** Where the service answers, without a path. */
export function serviceOrigin(configuration: PageConfiguration, environment: ApiEnvironment): string {
  const own = environment === 'prod' ? undefined : configuration.trialAddresses?.[environment]
  return own ?? configuration.serviceAddress
}

export const isAbsolute = (address: string) => /^https?:\/\//i.test(address)

/** Whether both addresses name the same scheme, host and port. A common beginning proves nothing. */
export function isSameOrigin(address: string, other: string): boolean {
  try {
    return new URL(address).origin === new URL(other).origin
  } catch {
    return false
  }
}

/** The endpoints that make or renew a session: a rejected token is their answer, not a reason to renew it. */
export const isAuthPath = (address: string) =>
  /\/api\/v2\/auth\/|^\/auth\/|\/user\/login_by_email|\/user\/web\/login_by_email|\/user\/register/.test(
    address,
  )

export function withQuery(address: string, query: string): string {
  if (!query) return address
  return `${address}${address.includes('?') ? '&' : '?'}${query}`
}

/** A path with ids in it: servicePath`/memo/${slug}/versions`. An id that comes from a link can't lead elsewhere. */
export const servicePath = (parts: TemplateStringsArray, ...ids: (string | number)[]): string =>
  parts.reduce((written, part, index) => written + encodeURIComponent(ids[index - 1] ?? '') + part)
