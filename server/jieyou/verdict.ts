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

/** What follows from the count. A lead of one chart in six decides nothing. */
function conclude([good, open, bad]: Said, yes: number, no: number, all: number): string {
  const lead = yes - no
  if (Math.abs(lead) * 4 > all) return lead > 0 ? good : bad
  return yes > 1 && no > 1 ? '各盘说法不一' : open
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
  const conclusion = conclude(said, countOf(1), countOf(-1), graded.length)
  const tell = (sign: number) =>
    sign === 0 ? '持平' : words(sign) === conclusion ? '这么说' : `说${words(sign)}`
  const signs = [1, -1, 0]
    .filter(countOf)
    .sort((one, other) => Number(words(other) === conclusion) - Number(words(one) === conclusion))
  const count =
    signs.length === 1
      ? `${numbers[graded.length]}盘都${tell(signs[0]!)}`
      : `${numbers[graded.length]}盘里${signs.map((sign) => `${numbers[countOf(sign)]}盘${tell(sign)}`).join('，')}`

  // Of two that are equally clear the one speaks that has more charts on its side.
  const [clearest] = graded.toSorted(
    (one, other) =>
      Math.abs(other.grade) - Math.abs(one.grade) ||
      countOf(Math.sign(other.grade)) - countOf(Math.sign(one.grade)),
  )
  return {
    verdict: `${conclusion}：${count}`,
    reason: `${clearest!.name}：${clearest!.reason}`,
    briefs: briefs.map((brief) =>
      brief.grade === undefined ? brief : { ...brief, verdict: words(Math.sign(brief.grade)) },
    ),
  }
}
