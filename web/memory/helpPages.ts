import { environment } from '@web/services'

/** A page of the help site. Null where the service has no site. */
export function helpPage(path: string): string | null {
  const { webAddress } = environment.configuration
  return webAddress ? new URL(path, webAddress).href : null
}
