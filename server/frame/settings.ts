import { resolve } from 'node:path'
import type { LanguageModelSettings } from './language-model.ts'

export interface ServerSettings {
  port: number
  host: string
  dataDir: string
  /** Local stand-ins of outside services, on the next port and on this machine only. The review desk is always there. */
  standIns: boolean
  /** Serves the app's sources with hot reloading in place of the build. */
  dev: boolean
  quiet: boolean
  /** Path of a module with real outside services, see `OutsideServices`. */
  outsideServices?: string
  /** AI_URL, AI_MODEL and AI_KEY, for example http://127.0.0.1:11434/v1 with a model that runs there. */
  languageModel?: LanguageModelSettings
  /** TRUSTED_PROXIES: how many web servers hand requests on to this one. */
  trustedProxies?: number
  /** Computes charts in threads of their own. Tests do without: each would start them anew. */
  chartThreads?: boolean
}

export function settingsFrom(env: NodeJS.ProcessEnv, flags: string[] = []): ServerSettings {
  const port = Number(env.PORT ?? 5180)
  if (!Number.isInteger(port) || port < 1 || port > 65534) throw new Error(`PORT isn't a port: ${env.PORT}`)
  const trustedProxies = Number(env.TRUSTED_PROXIES ?? 0)
  if (!Number.isInteger(trustedProxies) || trustedProxies < 0)
    throw new Error(`TRUSTED_PROXIES isn't a number of proxies: ${env.TRUSTED_PROXIES}`)
  return {
    port,
    host: env.HOST ?? '127.0.0.1',
    dataDir: resolve(env.DATA_DIR ?? '.data'),
    standIns: env.STAND_INS !== 'off',
    dev: flags.includes('--dev'),
    quiet: env.QUIET === '1',
    outsideServices: env.OUTSIDE_SERVICES,
    languageModel: env.AI_URL ? { url: env.AI_URL, model: env.AI_MODEL ?? '', key: env.AI_KEY } : undefined,
    trustedProxies,
    chartThreads: true,
  }
}
