import type { MerchantCalls, TeacherCalls } from './account/applications.ts'
import type {
  FavoriteCalls,
  FeedbackCalls,
  InviteCalls,
  LoginCalls,
  MemberCalls,
  ProfileCalls,
} from './account/calls.ts'
import type { GroupCalls } from './account/groups.ts'
import type { BookCalls } from './community/book.ts'
import type { CourseCalls } from './community/course.ts'
import type { PostCalls } from './community/post.ts'
import type { AddressCalls, OrderCalls } from './shop/order.ts'
import type { CommissionCalls, WalletCalls } from './shop/wallet.ts'

/**
 * What the app asks the server by name: for each service its actions, and for each action the fields that are sent. Page,
 * catalogue and server are held to it. To add a call, begin here: the compiler then asks for its row in `endpoints` and
 * for its handler in the server's `answers`.
 */
export interface Calls {
  book: BookCalls
  commission: CommissionCalls
  community: PostCalls & TeacherCalls
  course: CourseCalls
  group: GroupCalls
  invite: InviteCalls
  member: MemberCalls
  merchant: MerchantCalls
  order: OrderCalls & AddressCalls
  user: LoginCalls & ProfileCalls & FavoriteCalls & FeedbackCalls
  wallet: WalletCalls
  // Charts: any action with any fields passes. Their own contracts describe them.
  paipan: Undescribed
  'qimen-ai': Undescribed
  'ziwei-batch-palace-duanyu': Undescribed
}

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- see above
type Undescribed = Record<string, any>

export type Service = keyof Calls

/** Only what was written down by its name: "createMember", not any text. */
type Written<Name> = Name extends string ? (string extends Name ? never : Name) : never

/** "group:createMember" and so on. */
export type CallName = {
  [Name in Service]: `${Name}:${Written<keyof Calls[Name]>}`
}[Service]
