import { DBUtil, isLocal, type MemoFile } from '@web/data'

/** Where the service has a file now. A stored address ends after a day, and when the local service does. */
export async function freshAddressOf(file: MemoFile): Promise<string | undefined> {
  return isLocal(file.id) ? undefined : (await DBUtil.refreshFiles([file]))[0]?.url
}
