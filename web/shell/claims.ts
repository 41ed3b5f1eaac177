import type { RouteRecordRaw } from 'vue-router'
import type { Feature } from './features'

/** Of each of these only one feature can be the owner: a second one would never be asked. */
const OWNED = ['mainViews', 'sheets', 'hotkeys', 'links', 'hostMessages'] as const

const claimsOfRoute = ({ path, name }: RouteRecordRaw) => [
  `path ${path}`,
  ...(name ? [`route ${String(name)}`] : []),
]

export function claimedTwice(features: readonly Feature[]): string[] {
  const claims = features.flatMap((feature) => [
    ...OWNED.flatMap((kind) => Object.keys(feature[kind] ?? {}).map((name) => `${kind} ${name}`)),
    ...(feature.routes ?? []).flatMap(claimsOfRoute),
  ])
  return claims.filter((claim, index) => claims.indexOf(claim) !== index)
}
