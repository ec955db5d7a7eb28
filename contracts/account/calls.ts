import type { OnceMade, Paging } from '../call-fields.ts'
import type { CodePurpose } from './account.ts'

/** What the app sends about the user himself. */

export interface LoginCalls {
  /** By the code that 微信 gave. */
  login: { code: string; inviteCode?: string }
  loginPhone: { phone: string; code: string; inviteCode?: string }
  loginPassword: { username: string; password: string }
  sendSms: { phone: string; type: CodePurpose }
  setPassword: { password: string }
  /** The same code comes again with the consent to join the phone's account. */
  bindPhone: { phone: string; code: string; confirmMerge?: boolean }
  /** Proved by one of the two. */
  logoff: { code?: string; password?: string }
}

/** Whatever isn't sent stays as it is; null clears it. */
export interface ProfileFields {
  avatar?: string
  nick_name?: string
  gender?: 1 | 2
  /** A birth in two vocabularies: as one date and one clock, "1990-06-15" and "08:30", */
  birth_date?: string
  birth_time?: string
  /** or in pieces. */
  birth_year?: number | null
  birth_month?: number | null
  birth_day?: number | null
  /** The double hour, "辰"; `birth_hour_num` is the hour of the clock. */
  birth_hour?: string | null
  birth_hour_num?: number | null
  birth_minute?: number | null
  province?: string | null
  city?: string | null
  district?: string | null
  birth_longitude?: number | null
  /** He is to stand among the people of his groups. */
  sync_to_group?: boolean
}

export interface ProfileCalls {
  checkSensitiveWord: { text: string }
  getProfile: object
  updateProfile: ProfileFields
  updateMbti: { mbtiType: string }
}

export interface FavoriteCalls {
  getFavorites: object
  removeFavorite: { type: 'post'; id: number }
}

export interface FeedbackCalls {
  submitFeedback: { title: string; content: string; images: string[] } & OnceMade
}

export interface MemberCalls {
  getStats: object
  getMemberInfo: object
}

export interface InviteCalls {
  getSummary: object
  getList: Paging
  logShare: object
}
