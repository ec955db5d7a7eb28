import type { Database } from 'better-sqlite3'
import type { Context } from 'hono'
import { html, raw } from 'hono/html'
import { randomBytes } from 'node:crypto'
import {
  readOauthRequest,
  standInOauthPath,
  type OauthReply,
  type OauthRequest,
} from '../../contracts/account/stand-in-oauth.ts'
import { textIn } from '../frame/fields.ts'
import type { WechatIdentity } from '../frame/outside.ts'
import { standInPage } from '../frame/stand-in-page.ts'
import type { StandIn } from '../frame/stand-ins.ts'

/** 本机微信: logs people in who exist on this machine alone. The app frames its page. */

const codeGoodMs = 5 * 60_000
const codes = new Map<string, { identity: WechatIdentity; goodUntil: number }>()

const identities = (db: Database) =>
  db
    .prepare('SELECT openid, unionid, nickname FROM stand_in_wechat ORDER BY used_at DESC')
    .all() as Required<WechatIdentity>[]

function newIdentity(db: Database, nickname: string): WechatIdentity {
  const identity = { openid: newSecret(), unionid: newSecret(), nickname }
  db.prepare('INSERT INTO stand_in_wechat VALUES (@openid, @unionid, @nickname, 0)').run(identity)
  return identity
}

const newSecret = () => randomBytes(16).toString('base64url')

function newCode(db: Database, identity: WechatIdentity): string {
  db.prepare('UPDATE stand_in_wechat SET used_at = ? WHERE openid = ?').run(Date.now(), identity.openid)
  const code = newSecret()
  codes.set(code, { identity, goodUntil: Date.now() + codeGoodMs })
  return code
}

function redeem(code: string): WechatIdentity | null {
  const found = codes.get(code)
  codes.delete(code)
  return found && Date.now() < found.goodUntil ? found.identity : null
}

const choice = (value: string, label: unknown, isChosen: boolean) =>
  html`<li>
    <label><input type="radio" name="openid" value="${value}" ${isChosen ? 'checked' : ''} />${label}</label>
  </li>`

const question = (db: Database, { nonce, origin }: OauthRequest) => {
  const known = identities(db)
  return html`<form method="post" action="${standInOauthPath}">
    <input type="hidden" name="nonce" value="${nonce}" />
    <input type="hidden" name="origin" value="${origin}" />
    <p>“Quelvan排盘”申请使用您的微信身份登录：</p>
    <ul>
      ${known.map(({ openid, nickname }, index) => choice(openid, nickname, index === 0))}
      ${choice('', html`<input type="text" name="nickname" maxlength="20" placeholder="新身份的昵称" oninput="this.closest('label').firstElementChild.checked = true" />`, !known.length)}
    </ul>
    <button name="answer" value="allow">允许</button>
    <button name="answer" value="refuse">拒绝</button>
  </form>`
}

/** Nothing in the reply can end the script: nonce and code hold letters, digits, "_" and "-" only. */
const replyScript = (reply: OauthReply, origin: string) =>
  raw(`<script>parent.postMessage(${JSON.stringify(reply)}, ${JSON.stringify(origin)})</script>`)

export const standIn: StandIn = {
  title: '本机微信',
  path: standInOauthPath,
  isFramed: true,
  services: () => ({ exchangeWechatCode: redeem }),
  routes(app, { db, appOrigins }) {
    /** Null when the page was opened by hand, or by a page that isn't the app. */
    function requestIn(c: Context, fields: Record<string, unknown>): OauthRequest | null {
      c.header('Content-Security-Policy', `frame-ancestors ${appOrigins.join(' ')}`)
      try {
        const request = readOauthRequest(fields)
        return appOrigins.includes(request.origin) ? request : null
      } catch {
        return null
      }
    }
    const people = () =>
      html`<p>在应用里点“微信登录”时，会在这里选择身份。</p>
        <ul>
          ${identities(db).map(({ nickname }) => html`<li>${nickname}</li>`)}
        </ul>`

    app.get(standInOauthPath, (c) => {
      const request = requestIn(c, c.req.query())
      return c.html(standInPage('本机微信', request ? question(db, request) : people()))
    })
    app.post(standInOauthPath, async (c) => {
      const form = await c.req.parseBody()
      const request = requestIn(c, form)
      if (!request) return c.html(standInPage('本机微信', people()), 400)
      const nickname = textIn(form, 'nickname', '昵称', 20) ?? '微信用户'
      const chosen = () =>
        identities(db).find(({ openid }) => openid === form.openid) ?? newIdentity(db, nickname)
      const code = form.answer === 'allow' ? newCode(db, chosen()) : null
      const reply: OauthReply = { standIn: 'weixin', nonce: request.nonce, code }
      return c.html(standInPage('本机微信', replyScript(reply, request.origin)))
    })
  },
}
