import type { Answer } from '../../contracts/answer.ts'

/** The first line of a chart's brief: what it says, and why. The line with what it looks like follows. */
export function sayAnswer(answer: Answer | null | undefined): string {
  if (!answer) return ''
  const { verdict, grade, reasons } = answer
  // An open answer needs both of its sides.
  const other = grade === 0 ? reasons.slice(1).find((reason) => reason.startsWith('不过')) : undefined
  return `${verdict}${reasons[0] ?? ''}${other ?? ''}\n`
}
