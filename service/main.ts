import { mkdirSync } from 'node:fs'
import { parseArgs } from 'node:util'
import { startService } from './startService'

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '0' },
    data: { type: 'string' },
    control: { type: 'boolean', default: false },
  },
})
if (!values.data) {
  console.error('Usage: npm run service -- --data DIR [--port PORT] [--control]')
  process.exit(2)
}

mkdirSync(values.data, { recursive: true, mode: 0o700 })
const service = await startService({
  folder: values.data,
  port: Number(values.port),
  control: values.control,
})
console.log(`listening on ${service.address}`)

const stop = () => void service.close().then(() => process.exit(0))
process.on('SIGTERM', stop)
process.on('SIGINT', stop)
