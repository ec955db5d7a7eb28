import { appName } from './route-table'

const {
  VITE_COMPANY_NAME,
  VITE_CONTACT_EMAIL,
  VITE_ICP_NUMBER,
  VITE_SMS_COMPANY,
  VITE_AI_COMPANY,
  VITE_PAY_COMPANY,
} = import.meta.env

/**
 * Who stands behind the app, as the legal texts, the about box and the wallet show it. The maker sets it when he builds
 * a release; the address that stands here is a reserved example and reaches nobody.
 */
export const appInfo = {
  appName,
  companyName: String(VITE_COMPANY_NAME || 'Quelvan'),
  contactEmail: String(VITE_CONTACT_EMAIL || 'support@quelvan.example'),
  /** The number under which the app is filed, "" before it has one. */
  icpNumber: String(VITE_ICP_NUMBER || ''),
  /** Who gets phone numbers for text messages, what people ask the AI, and payments: the policy names them. */
  smsCompany: String(VITE_SMS_COMPANY || ''),
  aiCompany: String(VITE_AI_COMPANY || ''),
  payCompany: String(VITE_PAY_COMPANY || ''),
}
