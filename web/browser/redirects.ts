/** Routes that only lead on, to files of the service's static host. */
import type { RouteLocationNormalized } from 'vue-router'
import { environment } from '@web/services'

const DEFAULT_VERSION = '5.26.111'

const INSTALLERS = new Map([
  ['win-latest', (version: string) => `kovra便笺-${version}-x64.exe`],
  ['mac-arm-latest', (version: string) => `kovra-${version}-通用版本.dmg`],
  ['mac-m1-latest', (version: string) => `kovra-${version}-M芯片.dmg`],
])

/** Below the folder of the installers; null for a platform that has none. */
export function installerPath(platform: string, wantedVersion: unknown): string | null {
  const version =
    typeof wantedVersion === 'string' && /^\d+\.\d+\.\d+$/.test(wantedVersion)
      ? wantedVersion
      : DEFAULT_VERSION
  const name = INSTALLERS.get(platform)?.(version)
  return name ? `/v${version}/${encodeURIComponent(name)}` : null
}

/** Where no such host is set, the route leads home. */
export function leadOut({ name, params, query }: RouteLocationNormalized): true | string {
  const { staticHost, installerBase } = environment.configuration
  const [base, path] =
    name === 'razu'
      ? [staticHost, '/static/razu.html']
      : [installerBase, installerPath(String(params.platform), query.v)]
  if (!base) return '/mine'
  if (path) location.replace(base + path)
  return true
}
