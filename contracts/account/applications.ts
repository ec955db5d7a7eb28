import { asRecord, flag, integer, record, text, type JsonRecord } from '../read.ts'

/** Users apply to become lecturers or merchants. "" stands for nobody who ever applied. */
export type ApplicationStatus = '' | 'pending' | 'approved' | 'rejected'

const statusIn = (value: string): ApplicationStatus =>
  value === 'pending' || value === 'approved' || value === 'rejected' ? value : ''

/** What an applicant writes, each field "" while it is empty. */
export const emptyTeacherForm = () => ({
  realName: '',
  phone: '',
  introduction: '',
  expertise: '',
  coursePlan: '',
  sampleUrl: '',
})

export type TeacherForm = ReturnType<typeof emptyTeacherForm>

export interface TeacherStatus {
  status: ApplicationStatus
  isTeacher: boolean
  /** Status 0 under review, 1 approved, 2 rejected. */
  application: {
    status: number
    auditReason: string
    /** As it was sent: whoever is refused improves it, and doesn't begin anew. */
    form: TeacherForm
  } | null
}

const readTeacherForm = (raw: JsonRecord): TeacherForm => {
  const names = Object.keys(emptyTeacherForm()) as (keyof TeacherForm)[]
  return Object.fromEntries(names.map((name) => [name, text(raw, name, '')])) as TeacherForm
}

export function readTeacherStatus(answer: unknown): TeacherStatus {
  const raw = asRecord(answer)
  const application = record(raw, 'application', undefined)
  return {
    status: statusIn(text(raw, 'status', '')),
    isTeacher: flag(raw, 'isTeacher', false),
    application: application
      ? {
          status: integer(application, 'status', 0),
          auditReason: text(application, 'auditReason', ''),
          form: readTeacherForm(record(application, 'form', {})),
        }
      : null,
  }
}

export interface MerchantStatus {
  status: ApplicationStatus
  application: { auditReason: string; shop_name: string; category_name: string } | null
}

export function readMerchantStatus(answer: unknown): MerchantStatus {
  const raw = asRecord(answer)
  const application = record(raw, 'application', undefined)
  return {
    status: statusIn(text(raw, 'status', '')),
    application: application
      ? {
          auditReason: text(application, 'auditReason', ''),
          shop_name: text(application, 'shop_name', ''),
          category_name: text(application, 'category_name', ''),
        }
      : null,
  }
}
