import { randomBytes } from 'node:crypto'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { NO_SERVICE } from '@common/noService.mjs'
import { LOCAL_SIGNING_SECRET } from '@common/pages/configuration'
import { TOKEN_PROOF_PATH } from '@common/service/tokenProof'
import type { Language } from '@common/texts/define'
import { rememberEndedTokens } from './accounts/proof.endpoints'
import type { Backend } from './backend'
import { movableClock, systemClock, type Clock } from './clock'
import { createControlHandler, type Controls } from './control/controls'
import { createFaults } from './control/faults'
import { createRequestLog } from './control/requestLog'
import { fileAddress } from './files/addresses'
import { LARGEST_UPLOAD, type ServiceRequest, type ServiceResponse } from './http/exchange'
import { createHandler } from './http/handle'
import { answerNeighbour } from './http/neighbours'
import { createHttpServer, listen } from './http/server'
import { runWhatIsDue, watchWhatIsDue } from './jobs/due'
import { JobRunner } from './jobs/runner'
import { folderOutbox, noOutbox, type Mail } from './outbox'
import { simulationControls } from './simulation/simulationControls'
import { claimFolder } from './storage/dataFolder'
import { Database } from './storage/database'
import { ownSecret } from './storage/ownSecret'
import { controls, dueWork, endpoints, jobKinds, parties, schemaSteps } from './subjects'
import { createTrialAccount, type TrialAccount } from './welcome/trialAccount'

export interface ServiceOptions {
  /** Where accounts, memos and files are kept. Null keeps them in memory until the service closes. */
  folder: string | null
  /**
   * 0 takes the port that the folder had before, or a free one. Null opens none: requests come through `handle`
   * alone, and nothing keeps another process from the folder.
   */
  port: number | null
  /** The port to try first for a folder that never had one. */
  firstPort?: number
  /** Serves the control requests of tests too. */
  control?: boolean
  clock?: Clock
  /** Gives slugs and tokens. A test that replays a run gives the same bytes again. */
  randomBytes?: (size: number) => Uint8Array
  signingSecret?: string
  /** Makes an account to try in this language, where there is none yet. */
  trialIn?: Language
}

type Handle = (request: ServiceRequest) => Promise<ServiceResponse | null>

export interface Service {
  /** "http://127.0.0.1:4610" */
  address: string
  /** Answers one request, or null where the connection breaks without an answer. */
  handle: Handle
  /** The account to try, when this start has made it. Its password is told this once. */
  trialAccount: TrialAccount | null
  close(): Promise<void>
}

const LAST_ANSWERS_MS = 1000
/** Whoever was shown that this is the service sends its request by then. */
const PROOF_LASTS_MS = 500

/** Starts the service. Throws `FolderInUse` when it runs on this folder already. */
export async function startService(options: ServiceOptions): Promise<Service> {
  return options.port === null ? createService(options, NO_SERVICE) : serve(options, options.port)
}

async function serve(options: ServiceOptions, wantedPort: number): Promise<Service> {
  let answer: Handle = () => Promise.resolve(null)
  let visitors = { host: '', pageOrigins: new Set<string>() }
  const server = createHttpServer({
    answer: (request) => answer(request),
    visitors: () => visitors,
    roomFor: async (request) => (await starting).roomFor(request),
  })
  const claimed = options.folder && (await claimFolder(options.folder, server, wantedPort, options.firstPort))
  const port = claimed ? claimed.port : await listen(server, wantedPort)
  if (port === null) throw new Error(`Port ${wantedPort} is in use`)

  const host = `127.0.0.1:${port}`
  visitors = { host, pageOrigins: new Set(claimed ? claimed.pageOrigins : []) }
  const allowPages = (origin: string) => {
    visitors.pageOrigins.add(origin)
    if (claimed) claimed.rememberPageOrigin(origin)
  }
  const starting = createService(options, `http://${host}`)
  let isEnding = false
  let provenAt = -Infinity
  answer = async (request) => {
    if (request.url.startsWith(TOKEN_PROOF_PATH)) {
      if (isEnding) return null
      provenAt = performance.now()
    }
    return (
      answerNeighbour(request, claimed ? claimed.key : '', allowPages) ?? (await starting).handle(request)
    )
  }

  async function stopListening() {
    // Any program can take the port then, and would get what is on its way to us.
    isEnding = true
    await pause(Math.max(0, provenAt + PROOF_LASTS_MS - performance.now()))
    // Answers under way may end; streams that never do are cut.
    const cut = setTimeout(() => server.closeAllConnections(), LAST_ANSWERS_MS)
    await new Promise((resolve) => server.close(resolve))
    clearTimeout(cut)
  }
  try {
    const service = await starting
    return {
      ...service,
      async close() {
        await stopListening()
        await service.close()
        if (claimed) claimed.release()
      },
    }
  } catch (error) {
    await stopListening()
    if (claimed) claimed.release()
    throw error
  }
}

async function createService(options: ServiceOptions, address: string) {
  const clock = movableClock(options.clock ?? systemClock)
  const database = new Database(options.folder && join(options.folder, 'kovra.db'), schemaSteps)
  const random = options.randomBytes ?? randomBytes
  const backend: Backend = {
    database,
    clock,
    now: () => Math.floor(clock.now() / 1000),
    randomBytes: random,
    outbox: options.folder ? folderOutbox(join(options.folder, 'outbox'), () => clock.now()) : noOutbox,
    jobs: new JobRunner(() => backend, jobKinds),
    endedTokens: rememberEndedTokens(database),
    playedParties: new Set(),
    address,
    ownSecret: ownSecret(database, random),
    addressSecret: Buffer.from(random(32)).toString('base64url'),
  }
  database.define('file_address', (path) => fileAddress(backend, path))
  const signingSecret = options.signingSecret ?? LOCAL_SIGNING_SECRET
  const endpoint = createHandler(backend, endpoints, signingSecret)
  const simulation = simulationControls(parties, (duration) => {
    clock.advance(duration)
    runWhatIsDue(backend, dueWork)
  })
  const handle = options.control
    ? withControl(backend, endpoint.handle, [...controls, simulation])
    : endpoint.handle
  const trialAccount = options.trialIn ? await createTrialAccount(backend, options.trialIn) : null
  backend.jobs.recover()
  const endWatch = watchWhatIsDue(backend, dueWork)
  return {
    address,
    handle,
    roomFor: (request: ServiceRequest) =>
      options.control && request.url.startsWith('/_control/') ? LARGEST_UPLOAD : endpoint.roomFor(request),
    trialAccount,
    close() {
      endWatch()
      backend.jobs.stop()
      return Promise.resolve(database.close())
    },
  }
}

/** Puts the control requests, the faults and the log of tests before the endpoints. */
function withControl(
  backend: Backend,
  handleEndpoint: (request: ServiceRequest) => Promise<ServiceResponse>,
  subjects: readonly Controls[],
): Handle {
  const faults = createFaults(backend.clock)
  const requests = createRequestLog(backend.clock)
  const mails: Mail[] = []
  const { send } = backend.outbox
  backend.outbox = { ...backend.outbox, send: (mail) => void (mails.push(mail), send(mail)) }
  const handleControl = createControlHandler({ backend, faults, requests, mails }, subjects)
  return (request) => {
    const [path = ''] = request.url.split('?', 1)
    if (path.startsWith('/_control/')) return handleControl(request)
    // Pages ask for it before others. Which faults and requests a test counts does not depend on that.
    if (path === TOKEN_PROOF_PATH) return handleEndpoint(request)
    requests.add(request)
    return faults.pass(request, path, handleEndpoint)
  }
}
