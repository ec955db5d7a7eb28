import type { MemberInfo, MemberStats, TextCheck } from '../../contracts/account/account.ts'
import type { MemberCalls, ProfileCalls, ProfileFields } from '../../contracts/account/calls.ts'
import { text } from '../../contracts/read.ts'
import { countsOf } from '../accounts/merge.ts'
import { profileChanges, profileRecord, saveProfile } from '../accounts/profile.ts'
import { joinedRecords, userRow } from '../accounts/users.ts'
import { answers } from '../frame/answers.ts'
import { Refusal, badField, get, type Call } from '../frame/call.ts'
import { forbiddenWordsIn } from '../accounts/forbidden-words.ts'
import { syncSelfMember } from '../accounts/groups.ts'
import { loadAreas } from '../frame/registry.ts'
import { fundsOf } from '../orders/balance.ts'
import { askAboutTopUps } from '../orders/payments.ts'
import { teacherStatus } from './applications.ts'

const getProfile = ({ db, user }: Call) => profileRecord(db, user().id)

function putProfile({ db, user, body }: Call<never, ProfileFields>) {
  const { id } = user()
  const changes = profileChanges(db, userRow(db, id), body)
  db.transaction(() => {
    saveProfile(db, id, changes)
    syncSelfMember(db, id, changes, { mayAdd: Boolean(body.sync_to_group) })
  })()
  return profileRecord(db, id)
}

function putMbti({ db, user, body, now }: Call<never, ProfileCalls['updateMbti']>): null {
  const type = text(body, 'mbtiType', '')
  if (!/^[EI][NS][FT][JP]$/.test(type)) throw badField('人格类型')
  const { id } = user()
  const changes = { mbti_type: type, mbti_updated_at: now() }
  saveProfile(db, id, changes)
  syncSelfMember(db, id, changes)
  return null
}

async function getStats({ db, user }: Call): Promise<MemberStats> {
  const { favorites, purchased, posts, likes } = countsOf(db, await loadAreas(), user().id)
  return { favorites, purchased, posts, likes }
}

async function getMemberInfo(call: Call): Promise<MemberInfo> {
  const { db } = call
  const { id } = call.user()
  await askAboutTopUps(call, id)
  return { ...fundsOf(db, id), isTeacher: teacherStatus(db, id).isTeacher }
}

function getJoinedRecords({ db, user, params }: Call<'id'>) {
  const mappings = joinedRecords(db, user().id, Number(params.id))
  if (!mappings) throw new Refusal('没有这个已合并的账号', 404)
  return { mappings }
}

function checkText({ db, body }: Call<never, ProfileCalls['checkSensitiveWord']>): TextCheck {
  const words = forbiddenWordsIn(db, text(body, 'text', '').slice(0, 2000))
  return { hit: words.length > 0, words }
}

export const routes = [
  ...answers<MemberCalls>('member', { getStats, getMemberInfo }),
  ...answers<ProfileCalls>('user', {
    checkSensitiveWord: [checkText, { isPublic: true }],
    getProfile,
    updateProfile: putProfile,
    updateMbti: putMbti,
  }),
  get('/user/joined-accounts/:id', getJoinedRecords),
]
