import { capability } from './capability'
import { browserOauth } from './browser/oauth'

/** Logging in with an account of another company. */
export interface Oauth {
  /** Whether anybody can log in so here. */
  available(): boolean
  /** A one-time code for our server. Rejects when refused, closed, timed out or not available. */
  authorize(provider: 'weixin'): Promise<{ code: string }>
}

export const oauth: Oauth = capability({ browser: browserOauth })
