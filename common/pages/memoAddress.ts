/**
 * The web addresses under which memos link to each other. They stand as plain text in the memos, so the
 * domain must never change. It is a reserved one: nobody else can ever receive what a user follows.
 */
export const SERVICE_DOMAIN = 'kovra.example'

/** Where the service's pages have answered over the years. New links are written with the first. */
const WEB_APP_HOSTS = [`v.${SERVICE_DOMAIN}`, SERVICE_DOMAIN]

const MEMO_PATH = '/mine/?memo_id='

export const getMemoUrl = (slug: string): string => `https://${WEB_APP_HOSTS[0]}${MEMO_PATH}${slug}`

export const isMemoUrl = (address: string): boolean =>
  WEB_APP_HOSTS.some((host) => address.includes(`https://${host}${MEMO_PATH}`))

/** A value in an address's query as it stands there, not decoded; undefined when it has none. */
export function getQueryVariable(address: string, name: string): string | undefined {
  const start = address.indexOf('?')
  if (start < 0) return undefined
  for (const pair of address.slice(start + 1).split('&')) {
    const [key, value] = pair.split('=')
    if (key === name) return value
  }
  return undefined
}

/** Finds the memos that a text links to; the first group is the slug. */
export const memoUrls = (): RegExp =>
  new RegExp(`https://(?:v\\.)*${SERVICE_DOMAIN.replace('.', '\\.')}/mine/\\?memo_id=([A-Za-z0-9_]+)`, 'g')
