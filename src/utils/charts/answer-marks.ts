import type { Answer } from '@contracts/answer'

/** Whether the answer below a chart rests on this line, position or card. It then wears the class answer-mark. */
export const isMarked = (answer: Answer | null | undefined, at: string): boolean =>
  answer?.marks.some((mark) => mark.at === at) ?? false
