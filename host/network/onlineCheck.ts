import { networkInterfaces } from 'node:os'
import { hostFetch } from '../session/proxy'

const isLoopback = (address: string): boolean =>
  /^(localhost|127(\.\d+){3}|\[::1\])$/.test(new URL(address).hostname)

const hasNetwork = (): boolean =>
  Object.values(networkInterfaces()).some((addresses) => addresses?.some(({ internal }) => !internal))

/**
 * Whether this address can be reached within the time. Any answer will do, a refusal included. A service
 * on this machine is reached without a network.
 */
export async function isReachable(
  address: string,
  timeout: number,
  needs: Parameters<typeof hostFetch>[1],
): Promise<boolean> {
  if (!isLoopback(address) && !hasNetwork()) return false
  const signal = AbortSignal.timeout(timeout)
  await hostFetch(address, needs, { method: 'HEAD', signal })
  return true
}
