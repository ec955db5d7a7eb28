import type { JieyouBrief } from '../../contracts/jieyou.ts'
import { readQuestion, type Said } from '../questions/question.ts'

export interface JieyouVerdict {
  /** "找得回来：六盘里三盘这么说，一盘说难找回，两盘持平" */
  verdict: string
  /** Of the chart that speaks most clearly. */
  reason: string
  briefs: JieyouBrief[]
}

const numbers = ['', '一', '两', '三', '四', '五', '六']

/** The first clause of each sentence; where good and bad begin alike, the second. */
function inShort(said: Said): Said {
  const clauses = said.map((sentence) => sentence.replace(/。$/, '').split('，'))
  const at = clauses[0]![0] === clauses[2]![0] ? 1 : 0
  return clauses.map((each) => each[at] ?? each[0]!) as unknown as Said
}

/** What all grades come to: its sign, and whether it is close. More charts on the other side leave it open. */
function weigh(grades: number[]): { sign: number; isClose: boolean } {
  const sum = grades.reduce((all, grade) => all + grade, 0)
  const lead = grades.reduce((all, grade) => all + Math.sign(grade), 0)
  return { sign: sum * lead < 0 ? 0 : Math.sign(sum), isClose: Math.abs(sum) * 2 < grades.length }
}

/** What the charts of a question say together. Records from before the charts had grades say nothing. */
export function judgeTogether(typed: string, briefs: JieyouBrief[]): JieyouVerdict {
  const question = readQuestion(typed)
  const graded = briefs.flatMap((brief) =>
    brief.grade === undefined ? [] : { ...brief, grade: brief.grade },
  )
  if (!question || !graded.length) return { verdict: '', reason: '', briefs }

  if (question.isBeyondCharts) {
    // What the charts say stays unsaid, only how they were cast is told.
    const silent = briefs.map(({ key, name, ok, brief }) => ({
      key,
      name,
      ok,
      brief: brief.replace(/^.*/, ''),
    }))
    return { verdict: question.said[0], reason: '', briefs: silent }
  }
  // Most methods see how firm a bond is, and not whether there is somebody else.
  const said = inShort(question.saidOfBond)
  const words = (sign: number) => (sign ? said[1 - sign]! : '持平')
  const countOf = (sign: number) => graded.filter(({ grade }) => Math.sign(grade) === sign).length
  const { sign, isClose } = weigh(graded.map(({ grade }) => grade))
  const isSplit = !sign && countOf(1) > 1 && countOf(-1) > 1
  const conclusion = isSplit ? '各盘说法不一' : said[1 - sign]!
  const tell = (sign: number) =>
    sign === 0 ? '持平' : words(sign) === conclusion ? '这么说' : `说${words(sign)}`
  const signs = [1, -1, 0]
    .filter(countOf)
    .sort((one, other) => Number(words(other) === conclusion) - Number(words(one) === conclusion))
  // The lot has no vote, but stands among the charts that the page counts.
  const castCount = briefs.filter(({ ok }) => ok).length
  const count =
    signs.length === 1 && graded.length === castCount
      ? `${numbers[castCount]}盘都${tell(signs[0]!)}`
      : `${numbers[castCount]}盘里${signs.map((sign) => `${numbers[countOf(sign)]}盘${tell(sign)}`).join('，')}`

  // The clearest chart of a side tells its reason.
  const reasonOf = (side: number) => {
    const [clearest] = graded
      .filter(({ grade }) => Math.sign(grade) === side)
      .toSorted((one, other) => Math.abs(other.grade) - Math.abs(one.grade))
    const begin = question.kind === '天气' ? '' : ['阻力在', '', '助力在'][side + 1]!
    return clearest ? `${begin}${clearest.name}：${clearest.reason}` : ''
  }
  return {
    verdict: `${sign && isClose ? `偏向${conclusion.replace(/^眼下(?=..)/, '')}` : conclusion}：${count}`,
    // What is open has two sides, or one chart that tells both.
    reason: sign || !isSplit ? reasonOf(sign) : reasonOf(1) + reasonOf(-1),
    briefs: briefs.map((brief) =>
      brief.ok
        ? { ...brief, verdict: brief.grade === undefined ? '签语' : words(Math.sign(brief.grade)) }
        : brief,
    ),
  }
}
