import { oauthPageUrl, readOauthReply } from '@contracts/account/stand-in-oauth'
import type { Oauth } from '../oauth'
import { askStandIn, standInsUrl } from './stand-in-frame'

/** There is no real login with 微信 in a browser: the stand-in 本机微信 answers. */
export function browserOauth(): Oauth {
  return {
    available: () => standInsUrl() !== null,
    async authorize() {
      const { code } = await askStandIn({ title: '授权登录', url: oauthPageUrl, read: readOauthReply })
      if (!code) throw new Error('refused')
      return { code }
    },
  }
}
