import type { InviteCalls } from '../../contracts/account/calls.ts'
import type { InviteSummary, Invitee } from '../../contracts/shop/invite.ts'
import { friendsOf } from '../accounts/friends.ts'
import { accountInfo, personOf } from '../accounts/users.ts'
import { beijingTimeText } from '../calendar/moment.ts'
import { readAppSetting } from '../frame/app-settings.ts'
import { answers } from '../frame/answers.ts'
import type { Call } from '../frame/call.ts'
import { pageIn } from '../frame/paging.ts'

function summary({ db, user, now }: Call): InviteSummary {
  const { id } = user()
  const friends = friendsOf(db, id, now())
  const countOf = (wanted: Invitee['status']) => friends.filter(({ status }) => status === wanted).length
  const confirmed = countOf('valid')
  const steps = readAppSetting(db, 'invite').steps
  const next = steps.find((count) => count > confirmed)
  return {
    inviteCode: accountInfo(db, id).inviteCode,
    confirmed,
    pending: countOf('pending'),
    total: friends.length,
    currentTier: steps.findLast((count) => count <= confirmed) ?? 0,
    ...(next && { nextCount: next, nextTier: next }),
    remaining: next ? next - confirmed : 0,
    tiers: steps.map((count) => ({ tier: `invite-${count}`, count })),
  }
}

/** Names and pictures, but no phones. */
function list({ db, user, query, now }: Call): { list: Invitee[]; total: number } {
  const friends = friendsOf(db, user().id, now())
  const { limit, offset } = pageIn(query)
  return {
    total: friends.length,
    list: friends.slice(offset, offset + limit).map(({ id, registeredAt, status }) => {
      const { nickName, avatarUrl } = personOf(db, id)
      return {
        id: String(id),
        avatar: avatarUrl,
        nickname: nickName,
        bindAt: beijingTimeText(registeredAt),
        status,
      }
    }),
  }
}

export const routes = answers<InviteCalls>('invite', {
  getSummary: summary,
  getList: list,
  // Shares don't count, only friends do.
  logShare: ({ user }) => void user(),
})
