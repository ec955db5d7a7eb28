import { openStore } from '../server/frame/store.ts'
import { createTokens } from '../server/frame/tokens.ts'
import { legalDocsVersion } from '../src/utils/account/legal-docs.ts'

/** Makes an account, or half of the pages would show the login. Answers what the browser keeps in local storage for it. */
export function signIn(dataDir: string): Record<string, unknown> {
  const db = openStore(dataDir)
  const { lastInsertRowid } = db
    .prepare('INSERT INTO users (phone, is_agent, is_admin, created_at) VALUES (?, 1, 1, ?)')
    .run('13800000000', Date.now())
  const { accessToken, refreshToken } = createTokens(db, dataDir).issue(Number(lastInsertRowid))
  db.close()
  return {
    access_token: accessToken,
    refresh_token: refreshToken,
    userInfo: { id: Number(lastInsertRowid), nickName: '云溪', phone: '13800000000' },
    privacy_consent: { agreed: true, agreedVersion: legalDocsVersion, agreedAt: Date.now() },
  }
}
