import { endpoints } from '@contracts/endpoints'
import type { HttpMethod } from './rest-client'

export interface EndpointEntry {
  method: HttpMethod
  /** Below "/api". A name in braces is filled from the parameters. */
  endpoint: string
  timeoutMs?: number
}

/** What pages ask for by a service and an action, and where that is on the server. */
export const endpointCatalogue: ReadonlyMap<string, EndpointEntry> = new Map(
  Object.entries(endpoints).map(([key, [method, endpoint, timeoutMs]]) => [
    key,
    { method, endpoint, timeoutMs },
  ]),
)
