import { dropDraft, findDraft, keepDraft } from '@/utils/storage/form-drafts'

/** Questions to the AI that were typed and not answered, by what they are about: a phone may close the app at any time. */

const target = 'ai-questions'
const mostKept = 30

type Questions = Record<string, string>

const questionsOf = (account: string): Questions => findDraft<Questions>(target, account)?.form ?? {}

export const findQuestion = (account: string, about: string): string => questionsOf(account)[about] ?? ''

export function keepQuestion(account: string, about: string, question: string): void {
  const others = Object.entries(questionsOf(account)).filter(([each]) => each !== about)
  const all = question.trim() ? [...others, [about, question]] : others
  if (all.length) keepDraft(target, account, { start: '', form: Object.fromEntries(all.slice(-mostKept)) })
  else dropDraft(target, account)
}
