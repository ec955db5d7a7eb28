import type { AppConfig } from '../../contracts/app/app-config.ts'
import type { ReleaseOffer } from '../../contracts/app/app-release.ts'
import type { ToolVisibility, UgcVisibility } from '../../contracts/account/visibility.ts'
import { readAppSetting } from '../frame/app-settings.ts'
import { get, type Call } from '../frame/call.ts'
import { releases } from '../frame/releases.ts'

const isPublic = true

function appConfig({ db }: Call): AppConfig {
  const agentIds = db.prepare('SELECT id FROM users WHERE is_agent = 1').pluck().all() as number[]
  return { customerService: { ...readAppSetting(db, 'customerService'), agentIds } }
}

function checkVersion({ query, db }: Call): ReleaseOffer {
  const { forceUpdate, installers } = readAppSetting(db, 'release')
  const { versionName, updateLog } = releases[0]
  const downloadUrl = new Map(Object.entries(installers)).get(query.platform ?? '') ?? ''
  return {
    hasUpdate: query.platform === 'web' || downloadUrl !== '',
    forceUpdate,
    latestVersion: versionName,
    downloadUrl,
    updateLog,
  }
}

export const routes = [
  get('/settings/app-config', appConfig, { isPublic }),
  get('/settings/tool-visibility', ({ db }): ToolVisibility => readAppSetting(db, 'toolVisibility'), {
    isPublic,
  }),
  get('/settings/ugc-visibility', ({ db }): UgcVisibility => readAppSetting(db, 'ugcVisibility'), {
    isPublic,
  }),
  get('/app/version/check', checkVersion, { isPublic }),
  get('/app/version/list', () => releases, { isPublic }),
]
