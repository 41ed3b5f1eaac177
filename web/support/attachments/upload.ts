import dayjs from 'dayjs'
import { SUPPORT_APP_ID, type OssStsCredentials } from '@common/service/support'
import { dataOf, environment } from '@web/services'
import { kefuClient } from '../kefuClient'

const RENEWAL_MARGIN_MS = 60_000
/** A ticket waits for its uploads, so one that hangs must end. */
const LEAST_PATIENCE_MS = 60_000
const SLOWEST_BYTES_PER_MS = 50

const isCredentialsExpired = (credentials: OssStsCredentials | undefined, now: number): boolean =>
  !(credentials && dayjs(credentials.expiration).valueOf() - now > RENEWAL_MARGIN_MS)

/** The random part keeps files of one name apart, and their addresses from being guessed. */
function objectKeyOf({ name }: File): string {
  const random = Array.from(crypto.getRandomValues(new Uint32Array(4)), (part) => part.toString(36)).join('')
  return [SUPPORT_APP_ID, dayjs().format('YYYYMMDD'), random, encodeURIComponent(name)].join('/')
}

/** Makes the function that stores a file and answers its address, or nothing. The credentials go with it. */
export function createUploader() {
  let credentials: OssStsCredentials | undefined

  return async function uploadFileAsync(file: File): Promise<string | undefined> {
    try {
      if (isCredentialsExpired(credentials, Date.now())) credentials = dataOf(await kefuClient.getOssSts())
      const { host, security_token } = credentials!
      const response = await environment.fetch(`${host}/${objectKeyOf(file)}`, {
        method: 'PUT',
        headers: { authorization: `Bearer ${security_token}` },
        body: file,
        credentials: 'omit',
        signal: AbortSignal.timeout(LEAST_PATIENCE_MS + Math.round(file.size / SLOWEST_BYTES_PER_MS)),
      })
      if (!response.ok) throw new Error(`Status ${response.status}`)
      return ((await response.json()) as { data: { url: string } }).data.url
    } catch (error) {
      // By the service's clock they may have expired.
      credentials = undefined
      environment.log.error('上传图片失败:', error)
      return undefined
    }
  }
}
