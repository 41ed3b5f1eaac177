import type { Clock } from '../clock'
import { Envelope, toResponse } from '../http/answers'
import type { ServiceRequest, ServiceResponse } from '../http/exchange'

/** What goes wrong with the next requests to a path. */
export interface Fault {
  /** A regular expression for the path, without the query. */
  path: string
  method?: string
  /** Only pages meet it, and no test that asks the service itself. */
  isForPages?: boolean
  times: number
  /** `drop`: no answer. `lose`: the work is done, then the answer is lost. `cut`: its body ends early. */
  action: 'drop' | 'status' | 'code' | 'delay' | 'lose' | 'cut'
  /** The HTTP status, the envelope's code, milliseconds, or the bytes that arrive. */
  value?: number
}

type Handle = (request: ServiceRequest) => Promise<ServiceResponse>

export interface Faults {
  add(fault: Fault): void
  clear(): void
  /** Answers a request, or null when the connection breaks instead. */
  pass(request: ServiceRequest, path: string, handle: Handle): Promise<ServiceResponse | null>
}

export function createFaults(clock: Clock): Faults {
  let faults: { fault: Fault; pattern: RegExp; left: number }[] = []

  function take({ method, headers }: ServiceRequest, path: string): Fault | null {
    const entry = faults.find(
      ({ fault, pattern }) =>
        (!fault.method || fault.method.toUpperCase() === method) &&
        (!fault.isForPages || headers.origin !== undefined) &&
        pattern.test(path),
    )
    if (!entry) return null
    entry.left--
    faults = faults.filter(({ left }) => left > 0)
    return entry.fault
  }

  return {
    add: (fault) => void faults.push({ fault, pattern: new RegExp(fault.path), left: fault.times }),
    clear: () => void (faults = []),
    async pass(request, path, handle) {
      const fault = take(request, path)
      const value = fault?.value ?? 0
      switch (fault?.action) {
        case 'drop':
          return null
        case 'lose':
          await handle(request)
          return null
        case 'cut': {
          const response = await handle(request)
          // On a connection that stays open, the reader would wait for the rest of an announced length.
          const headers = { ...response.headers, connection: 'close' }
          return { ...response, headers, body: firstBytes(response.body, value) }
        }
        case 'status':
          return { ...toResponse(new Envelope(-1, 'Fault')), status: value || 500 }
        case 'code':
          return toResponse(new Envelope(value, 'Fault'))
        case 'delay':
          await new Promise<void>((resolve) => clock.setTimeout(resolve, value))
          return handle(request)
        default:
          return handle(request)
      }
    },
  }
}

async function* firstBytes(body: ServiceResponse['body'], count: number): AsyncGenerator<Uint8Array> {
  let left = count
  for await (const piece of typeof body === 'string' || body instanceof Uint8Array ? [body] : body) {
    const bytes = Buffer.from(piece).subarray(0, left)
    yield bytes
    left -= bytes.length
    if (left <= 0) return
  }
}
