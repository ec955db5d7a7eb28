import type { PublishedRelease } from '../../contracts/app/app-release.ts'

/** The version history, newest first. A new version of the app begins here with its notes. */
export const releases: [PublishedRelease, ...PublishedRelease[]] = [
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
