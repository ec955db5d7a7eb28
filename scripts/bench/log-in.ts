import { legalDocsVersion } from '../../src/utils/account/legal-docs.ts'
import type { OwnServer } from './own-server.ts'

/** What a phone keeps in local storage once somebody has agreed to the legal texts and logged in. */
export type Settings = Record<string, unknown>

export async function logIn({ url, standInsUrl }: OwnServer): Promise<Settings> {
  const phone = '13800000000'
  const call = async (path: string, body: object) => {
    const headers = { 'Content-Type': 'application/json' }
    const answer = await fetch(`${url}/api${path}`, { method: 'POST', headers, body: JSON.stringify(body) })
    return ((await answer.json()) as { data: Settings }).data
  }
  await call('/auth/sms/send', { phone, type: 'login' })
  const [newest] = (await (await fetch(`${standInsUrl}/messages.json?to=${phone}`)).json()) as {
    code: string
  }[]
  const login = await call('/auth/login/phone', { phone, code: newest!.code })
  return {
    access_token: login.accessToken,
    refresh_token: login.refreshToken,
    userInfo: login.userInfo,
    privacy_consent: { agreed: true, agreedVersion: legalDocsVersion, agreedAt: Date.now() },
  }
}
