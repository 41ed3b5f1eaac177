/** The command line of the local service. */
import { existsSync, realpathSync } from 'node:fs'
import { isAbsolute, join, relative, resolve } from 'node:path'
import { parseArgs } from 'node:util'
import { defaultUserDataFolder } from '@common/userDataFolder'
import { startService } from './startService'
import { FolderInUse } from './storage/dataFolder'

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '0' },
    data: { type: 'string', default: join(defaultUserDataFolder(), 'service') },
    control: { type: 'boolean', default: false },
  },
})

const realPath = (path: string) => (existsSync(path) ? realpathSync(path) : resolve(path))
function isInside(path: string, folder: string): boolean {
  const way = relative(realPath(folder), realPath(path))
  return !way.startsWith('..') && !isAbsolute(way)
}

if (values.control && isInside(values.data, defaultUserDataFolder())) {
  console.error(
    '--control lets anyone on this machine read and change everything. Name a folder for tests: --data DIR',
  )
  process.exit(2)
}

try {
  const service = await startService({
    folder: values.data,
    port: Number(values.port),
    control: values.control,
  })
  console.log(`listening on ${service.address}`)
  const stop = () => void service.close().then(() => process.exit(0))
  process.on('SIGTERM', stop)
  process.on('SIGINT', stop)
} catch (error) {
  if (!(error instanceof FolderInUse)) throw error
  console.log(`already listening on ${error.address}`)
}
