import type { Database } from 'better-sqlite3'
import type {
  ApplicationStatus,
  MerchantCalls,
  MerchantForm,
  MerchantStatus,
  TeacherCalls,
  TeacherForm,
  TeacherStatus,
} from '../../contracts/account/applications.ts'
import { isPhone } from '../../contracts/account/account.ts'
import { answers } from '../frame/answers.ts'
import { Refusal, badField, type Call } from '../frame/call.ts'
import { filledIn, textIn } from '../frame/fields.ts'
import type { Review } from '../frame/reviews.ts'
import { uploadedPath } from '../frame/uploads.ts'

type Role = 'teacher' | 'merchant'

interface Application {
  id: number
  status: Exclude<ApplicationStatus, ''>
  audit_reason: string
  form: string
}

const latest = (db: Database, userId: number, role: Role) =>
  db
    .prepare('SELECT * FROM applications WHERE user_id = ? AND role = ? ORDER BY id DESC LIMIT 1')
    .get(userId, role) as Application | undefined

function apply(call: Call, role: Role, form: object): null {
  const { db, user, now } = call
  const { id } = user()
  const status = latest(db, id, role)?.status
  if (status === 'pending') throw new Refusal('您已提交申请，正在审核中')
  if (status === 'approved') throw new Refusal('你的申请已通过，无需重复提交')
  db.prepare('INSERT INTO applications (user_id, role, form, created_at) VALUES (?, ?, ?, ?)').run(
    id,
    role,
    JSON.stringify(form),
    now(),
  )
  return null
}

function phoneIn(sent: unknown): string {
  const phone = filledIn({ sent }, 'sent', '联系电话', 20)
  if (!isPhone(phone)) throw badField('联系电话')
  return phone
}

const applyTeacher = (call: Call<never, TeacherForm>) =>
  apply(call, 'teacher', {
    realName: filledIn(call.body, 'realName', '真实姓名', 50),
    phone: phoneIn(call.body.phone),
    introduction: filledIn(call.body, 'introduction', '个人简介', 5000),
    expertise: filledIn(call.body, 'expertise', '擅长领域', 1000),
    coursePlan: filledIn(call.body, 'coursePlan', '课程计划', 5000),
    sampleUrl: textIn(call.body, 'sampleUrl', '样课链接', 1000) ?? '',
  } satisfies TeacherForm)

function applyAsMerchant(call: Call<never, MerchantCalls['apply']>): null {
  const { body, db, user } = call
  const licenseImage = body.licenseImage ? uploadedPath(db, body.licenseImage, user().id) : ''
  if (licenseImage === undefined) throw badField('营业执照')
  return apply(call, 'merchant', {
    shopName: filledIn(body, 'shopName', '店铺名称', 50),
    contactName: filledIn(body, 'contactName', '联系人', 50),
    contactPhone: phoneIn(body.contactPhone),
    category: filledIn(body, 'category', '经营类目', 20),
    categoryName: filledIn(body, 'categoryName', '经营类目', 20),
    description: textIn(body, 'description', '店铺简介', 200) ?? '',
    licenseImage,
  } satisfies MerchantCalls['apply'])
}

const statusNumbers = { pending: 0, approved: 1, rejected: 2 }

export function teacherStatus(db: Database, userId: number): TeacherStatus {
  const found = latest(db, userId, 'teacher')
  return {
    status: found?.status ?? '',
    isTeacher: found?.status === 'approved',
    application: found
      ? {
          status: statusNumbers[found.status],
          auditReason: found.audit_reason,
          form: JSON.parse(found.form),
        }
      : null,
  }
}

function merchantStatus({ db, user }: Call): MerchantStatus {
  const found = latest(db, user().id, 'merchant')
  if (!found) return { status: '', application: null }
  const { licenseImage = '', ...form } = JSON.parse(found.form)
  return {
    status: found.status,
    application: {
      auditReason: found.audit_reason,
      shop_name: form.shopName,
      category_name: form.categoryName,
      form,
      licenseImage,
    },
  }
}

/** What each member of a form is called on the review desk. */
const formLabels: Record<keyof TeacherForm | Exclude<keyof MerchantForm, 'category'>, string> = {
  realName: '真实姓名',
  phone: '联系电话',
  introduction: '个人简介',
  expertise: '擅长领域',
  coursePlan: '课程计划',
  sampleUrl: '样课链接',
  shopName: '店铺名称',
  contactName: '联系人',
  contactPhone: '联系电话',
  categoryName: '经营类目',
  description: '店铺简介',
}

const reviewOf = (role: Role, title: string): Review => ({
  kind: `${role}-applications`,
  title,
  hint: '驳回理由，申请人会看到',
  waiting: (db) =>
    (
      db
        .prepare(`SELECT * FROM applications WHERE role = ? AND status = 'pending' ORDER BY id`)
        .all(role) as Application[]
    ).map(({ id, form }) => {
      const said = JSON.parse(form) as Record<string, string>
      return {
        id,
        title: said.realName ?? said.shopName ?? '',
        lines: Object.entries(formLabels).flatMap(([name, label]) =>
          said[name] ? `${label}：${said[name]}` : [],
        ),
        pictures: said.licenseImage ? [said.licenseImage] : [],
      }
    }),
  decide({ db }, id, isApproved, reason) {
    db.prepare('UPDATE applications SET status = ?, audit_reason = ? WHERE id = ?').run(
      isApproved ? 'approved' : 'rejected',
      isApproved ? '' : reason,
      id,
    )
  },
})

export const reviews = [reviewOf('teacher', '讲师申请'), reviewOf('merchant', '商家申请')]

/** Whoever teaches or sells with one account goes on doing so: what the other one asked for since counts no more. */
export const onAccountMerge = (db: Database, fromUserId: number, toUserId: number): void => {
  for (const role of ['teacher', 'merchant'] as const) {
    const approved = [fromUserId, toUserId]
      .map((id) => latest(db, id, role))
      .filter((each) => each?.status === 'approved')
      .map((each) => each!.id)
    if (approved.length)
      db.prepare('DELETE FROM applications WHERE user_id IN (?, ?) AND role = ? AND id > ?').run(
        fromUserId,
        toUserId,
        role,
        Math.max(...approved),
      )
  }
  db.prepare('UPDATE applications SET user_id = ? WHERE user_id = ?').run(toUserId, fromUserId)
}

export const routes = [
  ...answers<TeacherCalls>('community', {
    getTeacherStatus: ({ db, user }) => teacherStatus(db, user().id),
    applyTeacher,
  }),
  ...answers<MerchantCalls>('merchant', { getStatus: merchantStatus, apply: applyAsMerchant }),
]
