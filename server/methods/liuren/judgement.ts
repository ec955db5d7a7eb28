import { gradeWord, type Answer } from '../../../contracts/answer.ts'
import type { LiurenAnalysis, LiurenJudgement, LiurenSpiritGroup } from '../../../contracts/liuren.ts'
import type { Moment } from '../../calendar/moment.ts'
import { seasonalState } from '../../calendar/element-relation.ts'
import { composeAnswer } from '../../questions/compose-answer.ts'
import { questionAbout, type Question } from '../../questions/question.ts'
import { generalTexts } from './generals.ts'
import type { LiurenLesson } from './lesson.ts'
import { skyOf } from './matters.ts'
import type { LessonName } from './names.ts'
import type { FoundPattern } from './patterns.ts'
import { strongestFirst } from './reading.ts'
import { elementOf, relationOf, rules } from './signs.ts'
import { explainSpirits } from './spirits.ts'
import { answerLesson } from './verdicts.ts'

/** How a lesson is judged step by step. The order is the usual teaching. */

const sentNames = ['初传', '中传', '末传']

const season = ({ pillars }: LiurenLesson, sign: string) => seasonalState(elementOf(sign), pillars.month[1]!)

function aboutGeneral({ plate, isHollow }: LiurenLesson, branch: string): string {
  const name = plate.rider(branch)
  const { sign, free, held } = generalTexts[name]!
  return `${branch}乘${name}（${sign}）：${isHollow(branch) || rules(branch, name) ? held : free}。`
}

/** "寅生巳", whichever of the two is named first. */
const between = (one: string, other: string): string =>
  ({
    bears: `${one}生${other}`,
    rules: `${one}克${other}`,
    same: one === other ? `同为${one}` : `${one}${other}同类`,
    isRuledBy: `${other}克${one}`,
    isBornBy: `${other}生${one}`,
  })[relationOf(one, other)]

/** How the transmissions pass on to each other, and what reaches the day's stem in the end. */
function trendOf(lesson: LiurenLesson): string {
  const { sent, stem, isHollow } = lesson
  const [first, middle, last] = sent
  const chain = [...new Set([between(first, middle), between(middle, last)])].join('，')
  if (sent.every(isHollow)) return `${chain}；三传都落空，走势不实，好坏都减半。`
  const end = {
    bears: `末传${last}生日干${stem}，结局有助力`,
    rules: `末传${last}克日干${stem}，结局有压力`,
    same: `末传${last}与日干${stem}同类，结局靠自己`,
    isRuledBy: `日干${stem}克末传${last}（财），结局能到手`,
    isBornBy: `日干${stem}生末传${last}，结局要付出`,
  }[relationOf(last, stem)]
  return `${chain}；${end}${isHollow(last) ? `，但${last}落空，不可全信` : ''}。`
}

export function analyse(
  lesson: LiurenLesson,
  names: LessonName[],
  patterns: FoundPattern[],
  spirits: LiurenSpiritGroup[],
  { answer, signs, lines }: Verdict,
): LiurenAnalysis {
  return {
    keGeHints: names.map(({ name, luck, text }) => ({ name, jixiong: luck, duanyu: text })),
    sanChuanTrend: trendOf(lesson),
    wangXiangInfo: [
      ['日干', lesson.stem],
      ['日支', lesson.branch],
      ...lesson.sent.map((sign, at) => [sentNames[at], sign]),
    ].map(([role, sign]) => `${role}${sign}${elementOf(sign!)}${season(lesson, sign!)}`),
    tianJiangXiangYi: lesson.sent.map((branch, at) => sentNames[at]! + aboutGeneral(lesson, branch)),
    leiShenHint: answer ? signs[0]!.text : '',
    shenShaHints: explainSpirits(spirits),
    biFaHints: strongestFirst(patterns).map(({ line, title, brief }) => ({
      // Some of the old lines would frighten whoever reads them first.
      title: brief,
      duanyu: `《毕法赋》“${title}”`,
      isAsked: lines.includes(line),
    })),
  }
}

/** What the lesson answers, in the words and on the scale of its page. */
export interface Verdict {
  answer: Answer | null
  toneLabel: string
  headline: string
  warnings: string[]
  /** The signs that decided. */
  signs: { label: string; text: string }[]
  /** The lines of 毕法赋 that speak to the question. */
  lines: number[]
}

export function judge(
  lesson: LiurenLesson,
  patterns: FoundPattern[],
  question: Question | undefined,
  at: Moment,
): Verdict {
  if (question?.kind === '天气') {
    const { grade, word, text } = skyOf(lesson)
    const says = text.replace(/。$/, '')
    const answer = composeAnswer(question, {
      grade,
      reasons: [{ weight: grade, says }],
      shows: 'bond',
      marks: [],
    })
    const signs = [{ label: '天时', text }]
    return { answer, toneLabel: word, headline: text, warnings: [], signs, lines: [] }
  }
  // Without a question the lesson speaks of how things go in general.
  const { warnings, signs, lines, ...found } = answerLesson(
    lesson,
    patterns,
    question ?? questionAbout('运势'),
    at,
  )
  const answer = {
    ...found,
    reasons: found.reasons.map((reason) => reason.replace('三传', '三传（事情的头、中、尾）')),
  }
  return {
    warnings,
    signs,
    lines,
    answer: question ? answer : null,
    toneLabel: gradeWord(answer.grade),
    headline: answer.verdict + answer.reasons.join(''),
  }
}

/** The same step by step. The first three describe the lesson, whatever was asked. */
export function explain(
  lesson: LiurenLesson,
  { toneLabel, headline, warnings, signs }: Verdict,
): LiurenJudgement {
  const { stem, branch, onStem, onBranch, sent, relative, isHollow } = lesson
  const parties = {
    bears: `日干${stem}生日支${branch}：我为对方付出`,
    rules: `日干${stem}克日支${branch}：我管得住对方`,
    same: `日干${stem}与日支${branch}同类：彼此相当`,
    isRuledBy: `日支${branch}克日干${stem}：对方压着我`,
    isBornBy: `日支${branch}生日干${stem}：对方肯帮我`,
  }[relationOf(stem, branch)]
  const upper = (role: string, above: string, below: string) =>
    `${role}上${above}：${between(above, below)}${isHollow(above) ? '，但落空' : ''}。`

  return {
    verdict: { toneLabel, headline },
    analysis: [
      {
        stepLabel: '一、看主客',
        items: [
          { label: '自己', text: upper('干', onStem, stem) },
          { label: '对方', text: upper('支', onBranch, branch) },
          { label: '彼此', text: `${parties}。` },
        ],
      },
      {
        stepLabel: '二、看三传',
        items: [
          ...['开头', '经过', '结局'].map((label, at) => {
            const sign = sent[at]!
            return {
              label,
              text: `${sign}为${relative(sign)}，本月为${season(lesson, sign)}${isHollow(sign) ? '，落空' : ''}。`,
            }
          }),
          { label: '走势', text: trendOf(lesson) },
        ],
      },
      {
        stepLabel: '三、看天将',
        items: sent.map((sign, at) => ({ label: sentNames[at]!, text: aboutGeneral(lesson, sign) })),
      },
      { stepLabel: '四、看所问', items: signs },
    ],
    warnings: warnings.map((text) => ({ text })),
  }
}
