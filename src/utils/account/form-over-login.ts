import { feedback } from '@/host/feedback'
import type { OpenPage } from '@/host/pages'
import { dropDraft, findDraft, keepDraft } from '@/utils/storage/form-drafts'
import { askForNewLogin, hasLoginToken } from './login-gate'

const targetOf = ({ route, options }: OpenPage): string => `login:${route}?${JSON.stringify(options)}`

/**
 * For a form that the server has refused. When its user's login has ended, what he typed waits on the phone, and after
 * the next login the page opens again and finds it by `takeFormOverLogin`.
 */
export function askForLoginWithForm(page: OpenPage | undefined, account: string, form: object): void {
  if (!page || hasLoginToken()) return
  keepDraft(targetOf(page), account, { start: '', form })
  askForNewLogin(page)
}

/** For a form that its user would miss if the phone closed the page meanwhile. The same function finds it again. */
export function keepFormOfPage(page: OpenPage | undefined, account: string, form: object): void {
  if (page) keepDraft(targetOf(page), account, { start: '', form })
}

export function dropFormOfPage(page: OpenPage | undefined, account: string): void {
  if (page) dropDraft(targetOf(page), account)
}

/** Once. */
export function takeFormOverLogin<Form extends object>(
  page: OpenPage | undefined,
  account: string,
): Form | undefined {
  const draft = page && findDraft<Form>(targetOf(page), account)
  if (!draft) return undefined
  dropDraft(targetOf(page), account)
  feedback.toast('已恢复上次未提交的内容')
  return draft.form
}
