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

export interface TeacherCalls {
  getTeacherStatus: object
  applyTeacher: TeacherForm
}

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

/** The form of an earlier application. What it doesn't have is empty. */
const readForm = <Form extends object>(application: JsonRecord, empty: Form): Form => {
  const raw = record(application, 'form', {})
  return Object.fromEntries(Object.keys(empty).map((name) => [name, text(raw, name, '')])) as Form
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
          form: readForm(application, emptyTeacherForm()),
        }
      : null,
  }
}

export const emptyMerchantForm = () => ({
  shopName: '',
  contactName: '',
  contactPhone: '',
  /** Its id, and its name. */
  category: '',
  categoryName: '',
  description: '',
})

export type MerchantForm = ReturnType<typeof emptyMerchantForm>

export interface MerchantCalls {
  getStatus: object
  apply: MerchantForm & { licenseImage: string }
}

export interface MerchantStatus {
  status: ApplicationStatus
  application: {
    auditReason: string
    shop_name: string
    category_name: string
    form: MerchantForm
    /** The picture of the licence, "" without one. */
    licenseImage: string
  } | null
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
          form: readForm(application, emptyMerchantForm()),
          licenseImage: text(application, 'licenseImage', ''),
        }
      : null,
  }
}
