import { RawAnswer } from './http/answers'
import type { Endpoints } from './http/routes'

/** Clients ask for this file to learn whether the service can be reached, and browsers for the icon of a page. */
const nothing = () => new RawAnswer({ status: 204, headers: {}, body: '' })

export const reachabilityEndpoints: Endpoints = {
  bare: { 'HEAD /favicon.ico': nothing, 'GET /favicon.ico': nothing },
}
