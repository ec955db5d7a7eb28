import type { JieyouBrief } from '../../contracts/jieyou.ts'
import { readQuestion } from '../classics/question.ts'
import { bondWords, isBeyondCharts, policeFirst, verdictOf, verdictWords } from '../classics/verdicts.ts'

export interface JieyouVerdict {
  /** "六盘里两盘说找得回来，一盘说难找回，三盘持平" */
  verdict: string
  /** Of the chart that speaks most clearly. */
  reason: string
  briefs: JieyouBrief[]
}

const numbers = ['', '一', '两', '三', '四', '五', '六']

const open = '持平'

/** What the charts of a question say together. Records from before the charts had grades say nothing. */
export function judgeTogether(typed: string, briefs: JieyouBrief[]): JieyouVerdict {
  const question = readQuestion(typed)
  const graded = briefs.flatMap((brief) =>
    brief.grade === undefined ? [] : { ...brief, grade: brief.grade },
  )
  if (!question || !graded.length) return { verdict: '', reason: '', briefs }

  if (isBeyondCharts(question)) {
    // What the charts say stays unsaid, only how they were cast is told.
    const silent = briefs.map(({ key, name, ok, brief }) => ({
      key,
      name,
      ok,
      brief: brief.replace(/^.*/, ''),
    }))
    return { verdict: verdictOf(question, 0), reason: '', briefs: silent }
  }
  const { kind, isUrgent } = question
  const words = (sign: number) => {
    if (sign === 0) return open
    // Most methods see the bond, and none of them somebody else.
    const verdict = kind === '外遇' && !question.turn ? bondWords(sign) : verdictWords(question, sign)
    return verdict.split('，')[0]!
  }
  const countOf = (sign: number) => graded.filter(({ grade }) => Math.sign(grade) === sign).length
  const said = (sign: number) => (sign ? `说${words(sign)}` : open)
  const signs = [1, -1, 0].filter(countOf)
  const line =
    signs.length === 1
      ? `${numbers[graded.length]}盘都${said(signs[0]!)}`
      : `${numbers[graded.length]}盘里${signs.map((sign) => `${numbers[countOf(sign)]}盘${said(sign)}`).join('，')}`

  // Of two that are equally clear the one speaks that has more charts on its side.
  const [clearest] = graded.toSorted(
    (one, other) =>
      Math.abs(other.grade) - Math.abs(one.grade) ||
      countOf(Math.sign(other.grade)) - countOf(Math.sign(one.grade)),
  )
  return {
    verdict: (isUrgent ? policeFirst : '') + line,
    reason: `${clearest!.name}：${clearest!.reason}`,
    briefs: briefs.map((brief) =>
      brief.grade === undefined ? brief : { ...brief, verdict: words(Math.sign(brief.grade)) },
    ),
  }
}
