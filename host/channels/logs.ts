/** Lets the feedback form attach the logs. */
import { readdir, readFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { isText } from '@common/checks'
import { getLogPath } from '../log/logging'
import { nothing, request, type Channel } from './ipcHub'

export function logChannels(userDataFolder: string): readonly Channel[] {
  const folder = getLogPath(userDataFolder)
  return [
    request('get-log-path', nothing, '', () => folder),
    request('get-all-log-files', nothing, [], async () =>
      (await readdir(folder)).filter((name) => name.endsWith('.log')),
    ),
    request('read-log-file', isText, '', async (name) => {
      if (basename(name) !== name || name.includes('\\') || name === '..')
        throw new Error('读取日志文件失败: not a file of the logs')
      return readFile(join(folder, name), 'utf8')
    }),
  ]
}
