import { randomBytes } from 'node:crypto'
import { join } from 'node:path'
import { LOCAL_SIGNING_SECRET } from '@common/pages/configuration'
import type { Backend } from './backend'
import { systemClock, type Clock } from './clock'
import { handleControl } from './control/control'
import { createFaults } from './control/faults'
import { createRequestLog } from './control/requestLog'
import { endpoints } from './endpoints'
import { fileAddress } from './files/addresses'
import type { ServiceRequest, ServiceResponse } from './http/exchange'
import { createHandler } from './http/handle'
import { createHttpServer, listen } from './http/server'
import { folderOutbox, memoryOutbox } from './outbox'
import { Database } from './storage/database'
import { ownSecret } from './storage/ownSecret'

export interface ServiceOptions {
  /** Where accounts, memos and files are kept. Null keeps them in memory until the service closes. */
  folder: string | null
  /** 0 takes a free port. Null opens none: requests come through `handle` alone. */
  port: number | null
  /** Serves the control requests of tests too. */
  control?: boolean
  clock?: Clock
  /** Gives slugs and tokens. A test that replays a run gives the same bytes again. */
  randomBytes?: (size: number) => Uint8Array
  signingSecret?: string
}

export interface Service {
  /** "http://127.0.0.1:4610". */
  address: string
  /** Answers one request, or null where the connection breaks without an answer. */
  handle(request: ServiceRequest): Promise<ServiceResponse | null>
  close(): Promise<void>
}

/** An address for a service without a port: stored files need one, and nobody asks there. */
const NO_ADDRESS = 'http://127.0.0.1:1'

export async function startService(options: ServiceOptions): Promise<Service> {
  const clock = options.clock ?? systemClock
  const database = new Database(options.folder && join(options.folder, 'kovra.db'))
  const now = () => Math.floor(clock.now() / 1000)
  const backend: Backend = {
    database,
    clock,
    now,
    randomBytes: options.randomBytes ?? randomBytes,
    outbox: options.folder ? folderOutbox(join(options.folder, 'outbox'), clock.now) : memoryOutbox(),
    address: NO_ADDRESS,
    ownSecret: ownSecret(database),
  }
  database.define('file_address', (path) => fileAddress(backend, path))
  const handleEndpoint = createHandler(backend, endpoints, options.signingSecret ?? LOCAL_SIGNING_SECRET)
  const handle = options.control ? withControl(backend, handleEndpoint) : handleEndpoint

  if (options.port === null)
    return { address: backend.address, handle, close: () => Promise.resolve(database.close()) }

  const pageOrigins = new Set<string>()
  const server = createHttpServer(handle, () => ({
    host: backend.address.slice('http://'.length),
    pageOrigins,
  }))
  const port = await listen(server, options.port)
  if (port === null) {
    database.close()
    throw new Error(`Port ${options.port} is in use`)
  }
  backend.address = `http://127.0.0.1:${port}`
  return {
    address: backend.address,
    handle,
    async close() {
      server.closeAllConnections()
      await new Promise((resolve) => server.close(resolve))
      database.close()
    },
  }
}

/** Puts the control requests, the faults and the log of tests before the endpoints. */
function withControl(
  backend: Backend,
  handleEndpoint: (request: ServiceRequest) => Promise<ServiceResponse>,
) {
  const faults = createFaults(backend.clock)
  const requests = createRequestLog(backend.clock)
  return (request: ServiceRequest): Promise<ServiceResponse | null> => {
    const [path = ''] = request.url.split('?', 1)
    if (path.startsWith('/_control/')) return handleControl({ backend, faults, requests }, request)
    requests.add(request)
    return faults.pass(request, path, handleEndpoint)
  }
}
