/** The logs that can go with a ticket. Reading them never fails: a ticket goes without them. */
import dayjs from 'dayjs'
import { onScopeDispose } from 'vue'
import { isRecord, isText } from '@common/checks'
import { maskSecrets } from '@common/secrets'
import { DBUtil } from '@web/data'
import { environment, host, registerInboundHandler } from '@web/services'

export const timeStamp = (): string => dayjs().format('YYYYMMDD_HHmmss')

/** An older version, or the phone app, may have hidden less. */
const logFile = (name: string, text: string) => new File([maskSecrets(text)], name, { type: 'text/plain' })

async function readLog(name: string, reading: Promise<string>): Promise<File[]> {
  const text = await reading.catch((error: unknown) =>
    environment.log.error(`读取日志文件 ${name} 失败:`, error),
  )
  return text ? [logFile(name, text)] : []
}

export async function readHostLogs(): Promise<File[]> {
  const names = await host.request('get-all-log-files').catch(() => [])
  const logs = names.map((name) =>
    readLog(`${name.replace(/\.log$/, '')}_${timeStamp()}.log`, host.request('read-log-file', name)),
  )
  return (await Promise.all(logs)).flat()
}

export const readWebLog = (): Promise<File[]> =>
  readLog(`web_feedback_${timeStamp()}.log`, DBUtil.exportWebLogsAsText())

/** Hears the log that the phone app hands over, for as long as the view is there. */
export function useInjectedLog(take: (log: File) => void): void {
  const stop = registerInboundHandler('my_feedback_inject_log', (content) => {
    if (!isRecord(content) || !isText(content.text) || !content.text)
      return environment.log.warn('[feedback][traceLog] inject ignored: invalid payload')
    const name = (isText(content.filename) && content.filename.trim()) || `app_log_${timeStamp()}`
    take(logFile(name.endsWith('.log') ? name : `${name}.log`, content.text))
  })
  onScopeDispose(stop)
}
