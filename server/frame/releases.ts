import type { PublishedRelease } from '../../contracts/app/app-release.ts'

/** The version history, newest first. A new version of the app begins here with its notes. */
export const releases: [PublishedRelease, ...PublishedRelease[]] = [
  {
    versionCode: '203',
    versionName: '1.5.0',
    publishedAt: '',
    updateLog: [
      '海外出生按当地的太阳时排盘，旧地名也找得到',
      '换新手机，往年的记录很快就到',
      '删了排盘记录，案例的盘还在',
    ].join('\n'),
  },
  {
    versionCode: '202',
    versionName: '1.4.52',
    publishedAt: '',
    updateLog: [
      '四套主题，深浅皆有',
      '登录后，排盘记录与灵感备忘换手机也不丢',
      '断网时仍可查看近来排过的八字、紫微、六爻、六壬、奇门和铁板',
    ].join('\n'),
  },
]
