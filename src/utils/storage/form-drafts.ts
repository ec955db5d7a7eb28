import { isRecord } from '@contracts/read'
import { safeGet, safeRemove, safeSet } from './safe-storage'

/**
 * What is being written, kept on the phone as well: it may close the app while its owner looks something up in another
 * one. Whoever leaves the page after its question, or sends the form, leaves no draft.
 */

export interface Draft<Form> {
  /** What the form began with. A draft of another text must not hide this one. */
  start: string
  form: Form
  /** Of a form that makes something: it may have arrived although no answer came, and must not make a second one. */
  formKey?: string
}

/** `target` says what is being written: a post's id, "case", "new", or the name of another form. */
const keyOf = (target: string) => `publishDraft:${target}`

export const isDraftKey = (key: string): boolean => key.startsWith(keyOf(''))

/** Without `start` whichever there is: after a reload the case that was handed over is gone. */
export function findDraft<Form extends object>(
  target: string,
  account: string,
  start?: string,
): Draft<Form> | undefined {
  const draft = safeGet<Draft<Form> | null>(keyOf(target), null, account)
  if (!isRecord(draft) || !isRecord(draft.form)) return undefined
  return start === undefined || draft.start === start ? draft : undefined
}

export const keepDraft = <Form extends object>(
  target: string,
  account: string,
  draft: Draft<Form>,
): boolean => safeSet(keyOf(target), draft, { account, silent: true })

export const dropDraft = (target: string, account: string): boolean => safeRemove(keyOf(target), { account })

/** What a guest has written before he signed in is his own afterwards, and nobody else's. */
export function takeGuestDraft(target: string, account: string): void {
  const draft = findDraft(target, 'guest')
  if (draft && keepDraft(target, account, draft)) dropDraft(target, 'guest')
}
