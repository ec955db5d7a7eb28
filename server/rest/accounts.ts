import {
  codePurposes,
  isNewPassword,
  isPhone,
  newLoginNeeded,
  supportNeeded,
  type BindPhoneAnswer,
  type LoginResult,
} from '../../contracts/account/account.ts'
import type { LoginCalls } from '../../contracts/account/calls.ts'
import { text } from '../../contracts/read.ts'
import { countsOf, eraseAccount, mergeAccounts } from '../accounts/merge.ts'
import { hashPassword, isPassword } from '../accounts/passwords.ts'
import { pushTo, stopPushes } from '../accounts/push-devices.ts'
import { checkCode, sendCode, useUpCode, type CodeTarget } from '../accounts/text-codes.ts'
import { createUser, inviterOf, loginResult, userIdOfPhone, userInfo, userRow } from '../accounts/users.ts'
import { answers } from '../frame/answers.ts'
import { Refusal, badField, post, type Call } from '../frame/call.ts'
import { loadAreas } from '../frame/registry.ts'
import { countProof, countTry } from '../frame/tries.ts'

const resetAfterCodeMs = 10 * 60_000

type Login<Action extends keyof LoginCalls> = Call<never, LoginCalls[Action]>

function phoneIn(typed: string): string {
  const phone = typed.trim()
  if (!isPhone(phone)) throw badField('手机号')
  return phone
}

async function sendTextCode(call: Login<'sendSms'>): Promise<null> {
  const purpose = codePurposes.find((each) => each === call.body.type)
  if (!purpose) throw badField('验证码类型')
  const userId = purpose === 'login' ? 0 : call.user().id
  const phone = phoneIn(text(call.body, 'phone', ''))
  // Whoever holds a stolen login could otherwise delete the account with a phone of his own.
  if (purpose === 'logoff' && userRow(call.db, userId).phone !== phone)
    throw new Refusal('验证码只能发送到当前账号绑定的手机号')
  await sendCode(call, { phone, purpose, userId })
  return null
}

function loginByPhone(call: Login<'loginPhone'>): LoginResult {
  const { db, body } = call
  const target: CodeTarget = { phone: phoneIn(text(call.body, 'phone', '')), purpose: 'login', userId: 0 }
  checkCode(call, target, text(body, 'code', ''))
  const known = userIdOfPhone(db, target.phone)
  const invitedBy = known ? undefined : inviterOf(db, text(body, 'inviteCode', ''))
  return db.transaction(() => {
    useUpCode(call, target)
    const id = known ?? createUser(call, { phone: target.phone, invitedBy })
    return loginResult(call, id, { isNew: !known, byCode: true })
  })()
}

/** Few from one place, since strangers elsewhere must not keep the owner out; more from everywhere together. */
const passwordTries = ({ address }: Call, account: string) => [
  { subject: `password of ${account} from ${address}`, most: 5, withinMinutes: 15 },
  { subject: `password of ${account}`, most: 30, withinMinutes: 15 },
]

/** An unknown phone and a wrong password can't be told apart. */
async function loginByPassword(call: Login<'loginPassword'>): Promise<LoginResult> {
  const phone = phoneIn(text(call.body, 'username', ''))
  const accept = countProof(call, passwordTries(call, phone))
  const id = userIdOfPhone(call.db, phone)
  const stored = id ? userRow(call.db, id).password_hash : null
  if (!(await isPassword(call, text(call.body, 'password', ''), stored)) || !id)
    throw new Refusal('账号或密码错误')
  accept()
  return loginResult(call, id, {})
}

async function loginByWechat(call: Login<'login'>): Promise<LoginResult> {
  const { db, outside, body } = call
  if (!outside.exchangeWechatCode) throw new Refusal('微信登录未开通，请用手机号登录', 503)
  const identity = await outside.exchangeWechatCode(text(body, 'code', ''))
  if (!identity) throw new Refusal('微信授权已过期，请重新授权')
  const { openid, unionid, nickname } = identity
  const known = db
    .prepare('SELECT coalesce(merged_into, id) FROM users WHERE wechat_openid = ? OR wechat_unionid = ?')
    .pluck()
    .get(openid, unionid ?? null) as number | undefined
  const invitedBy = known ? undefined : inviterOf(db, text(body, 'inviteCode', ''))
  return db.transaction(() =>
    loginResult(call, known ?? createUser(call, { openid, unionid, nickName: nickname, invitedBy }), {
      isNew: !known,
    }),
  )()
}

/** Also the first one needs a fresh code: it would turn a copied login into access for ever. */
async function setPassword(call: Login<'setPassword'>): Promise<null> {
  const { id, phoneProvedAt } = call.user()
  const password = text(call.body, 'password', '')
  if (!isNewPassword(password)) throw new Refusal('密码需8-32位且包含字母和数字')
  const isProved = phoneProvedAt !== null && call.now() < phoneProvedAt + resetAfterCodeMs
  if (!userRow(call.db, id).phone) throw new Refusal('请先绑定手机号，再设置密码')
  if (!isProved) throw new Refusal('设置密码前，请先用短信验证码重新登录', 400, newLoginNeeded)
  countTry(
    call,
    [{ subject: `new passwords of user ${id}`, most: 10, withinMinutes: 60 }],
    '设置密码过于频繁，请稍后再试',
  )
  const hash = await hashPassword(call, password)
  call.db.prepare('UPDATE users SET password_hash = ? WHERE id = ?').run(hash, id)
  // Whoever came in otherwise, perhaps with the old password, is out.
  call.tokens.endAllLogins(id, tokenOf(call))
  stopPushes(call.db, id, call.header('x-device-id'))
  return null
}

const tokenOf = (call: Call) => call.header('authorization').replace('Bearer ', '')

/** The first answer may only ask whether to join the phone's account; the same code then comes again. */
async function bindPhone(call: Login<'bindPhone'>): Promise<BindPhoneAnswer> {
  const areas = await loadAreas()
  const { db, body } = call
  const { id } = call.user()
  const target: CodeTarget = {
    phone: phoneIn(text(call.body, 'phone', '')),
    purpose: 'bindPhone',
    userId: id,
  }
  checkCode(call, target, text(body, 'code', ''))
  const bound = userRow(db, id).phone
  if (bound && bound !== target.phone)
    throw new Refusal('当前账号已绑定其他手机号，如需更换请联系客服', 400, supportNeeded)
  const owner = userIdOfPhone(db, target.phone) ?? id
  if (owner !== id && body.confirmMerge !== true) {
    const { history, ai, notes, orders } = countsOf(db, areas, owner)
    return { needConfirm: true, summary: { history, ai, notes, orders } }
  }
  db.transaction(() => {
    useUpCode(call, target)
    if (owner === id) db.prepare('UPDATE users SET phone = ? WHERE id = ?').run(target.phone, id)
    else {
      mergeAccounts(db, areas, owner, id)
      call.tokens.endAllLogins(owner)
    }
  })()
  return { userInfo: userInfo(db, id) }
}

/** Deletes the account, for whoever proves that it is his. */
async function logoff(call: Call): Promise<null> {
  const areas = await loadAreas()
  const { db, body } = call
  const { id } = call.user()
  const { phone, password_hash: stored } = userRow(db, id)
  if (!phone && !stored) throw new Refusal('当前账号没有手机号和密码，请先绑定手机号再注销')
  if (body.password !== undefined) {
    const accept = countProof(call, passwordTries(call, phone ?? `user ${id}`))
    if (!(await isPassword(call, text(body, 'password', ''), stored))) throw new Refusal('密码错误')
    accept()
  } else {
    if (!phone) throw new Refusal('当前账号未绑定手机号，请用密码验证')
    checkCode(call, { phone, purpose: 'logoff', userId: id }, text(body, 'code', ''))
  }
  // Whoever goes back to an older copy of the data deletes them again.
  call.log(`Deleted accounts: ${eraseAccount(db, areas, id).join(' ')}`)
  return null
}

function logout(call: Call): null {
  call.user()
  call.tokens.endLogin(tokenOf(call))
  pushTo(call, null)
  return null
}

export const routes = [
  ...answers<LoginCalls>('user', {
    login: [loginByWechat, { isPublic: true }],
    loginPhone: [loginByPhone, { isPublic: true }],
    loginPassword: [loginByPassword, { isPublic: true }],
    sendSms: [sendTextCode, { isPublic: true }],
    setPassword,
    bindPhone,
    logoff,
  }),
  post('/auth/logout', logout),
  post('/auth/refresh', ({ body, tokens }) => {
    const pair = tokens.refresh(text(body, 'refreshToken', ''))
    if (!pair) throw new Refusal('刷新令牌无效或已过期，请重新登录', 401)
    return pair
  }),
]
