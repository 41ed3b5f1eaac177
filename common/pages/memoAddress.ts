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

/** Finds the memos that a text links to; the first group is the slug. Another link may stand right behind it. */
export const memoUrls = (): RegExp =>
  new RegExp(
    `https://(?:v\\.)*${SERVICE_DOMAIN.replace('.', '\\.')}/mine/\\?memo_id=((?:(?!https?://)[A-Za-z0-9_])+)`,
    'g',
  )

/** The slugs of the memos that a text links to, in their order, repeats included. */
export const linkedSlugs = (text: string): string[] =>
  Array.from(text.matchAll(memoUrls()), ([, slug]) => slug!)

/** The text with its links leading to the slugs that these memos have now. */
export const renameLinkedSlugs = (text: string, slugs: ReadonlyMap<string, string>): string =>
  text.replace(memoUrls(), (address, slug: string) =>
    slugs.has(slug) ? getMemoUrl(slugs.get(slug)!) : address,
  )
