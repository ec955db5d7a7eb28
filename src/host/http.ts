import { capability } from './capability'
import { browserHttp } from './browser/http'
import type { Http } from './http-types'

export * from './http-types'

export const http: Http = capability({ browser: browserHttp })
