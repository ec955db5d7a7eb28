import type { LiuyaoGender, LiuyaoJieshuoAnswer } from '../../../contracts/liuyao.ts'
import { nearDateText } from '../../calendar/moment.ts'
import { readQuestion } from '../../classics/question.ts'
import { answerCast } from './answer.ts'
import type { LiuyaoCast } from './cast.ts'
import { judge, relievingLines } from './judgement.ts'
import { figureOf } from './lines.ts'
import { readMatter, type Matter, type MatterKind } from './matter.ts'
import type { Reason } from './strength.ts'
import { findDues, hoursOfDay, monthOfYear, nextDay, nextMonth, type Due } from './timing.ts'
import { findUsefulLine } from './useful-line.ts'
import { isBeyondCharts } from '../../classics/verdicts.ts'
import { isHopeful, judgeAll } from './verdict.ts'

/** Reads a cast for a matter. Every sentence names the line that it rests on. */

/** Begins the sentence that names the useful line. */
function standsFor({ kind, stands, person, isAskedForPerson }: Matter, gender: LiuyaoGender): string {
  if (kind === '') return '这件事先看代表自己的世爻，'
  if (isAskedForPerson) return `替“${person}”问婚姻，${stands === '妻财' ? '男' : '女'}家以${stands}为用神，`
  if (kind === '婚姻' && !person)
    return gender
      ? `${gender === 'male' ? '男' : '女'}占婚姻以${stands}为用神，`
      : '占婚姻没有选性别，先看代表对方的应爻，'
  if (stands === '世') return `占${kind}看代表自己的世爻，`
  if (stands === '应') return `占${kind}看代表对方的应爻，`
  return person ? `问的是“${person}”，以${stands}为用神，` : `占${kind}以${stands}为用神，`
}

/** One sentence for each line, in the order in which they first speak, without saying anything twice. */
function tellReasons(reasons: readonly Reason[]): string {
  const lines = [...new Set(reasons.map(({ about }) => about))]
  const saidOf = (line: string) =>
    new Set(reasons.filter(({ about }) => about === line).flatMap(({ says }) => says.split('，')))
  return lines.map((line) => `${line}${[...saidOf(line)].join('，')}。`).join('')
}

const daysOf = ({ branches }: Due) => branches.map((branch) => `${branch}日`).join('、')

/** "1月5日（甲申）", or "" when the date of the cast isn't known. */
function nearestDay(cast: LiuyaoCast, due: Due): string {
  const day = nextDay(cast, due)
  return day ? `${nearDateText(day, cast.at!)}（${day.pillar}）` : ''
}

const ofOneDay = /[今明][天日早晚夜]/

/** What is asked for a day comes at an hour of it, what is asked for a year in one of its months. */
const spans: [words: RegExp, within: (cast: LiuyaoCast, due: Due) => string][] = [
  [/今[天日晚早夜]/, (cast, due) => hoursText(hoursOfDay(cast, due, 0))],
  [/明[天日早晚]/, (cast, due) => hoursText(hoursOfDay(cast, due, 1))],
  [/今年|年内|年底|全年|[上下]半年/, (cast, due) => monthText(cast, monthOfYear(cast, due, 0))],
  [/明年|来年/, (cast, due) => monthText(cast, monthOfYear(cast, due, 1))],
]

const hoursText = (hours: string[]) => hours.map((branch) => `${branch}时`).join('、')

const monthText = (cast: LiuyaoCast, month: ReturnType<typeof monthOfYear>) =>
  month ? `${month.branch}月（${nearDateText(month, cast.at!)}${month.term}起）` : ''

/** When each cause is due within the span that the question names. Empty when it names none, or nothing falls into it. */
function withinSpan(cast: LiuyaoCast, dues: Due[], text: string): { due: Due; when: string }[] {
  const [, within] = spans.find(([words]) => words.test(text)) ?? []
  return within ? dues.map((due) => ({ due, when: within(cast, due) })).filter(({ when }) => when) : []
}

/** Matters that take months rather than days. */
const slow: MatterKind[] = ['婚姻', '考试', '工作', '官非', '孕育']

function tellDue(cast: LiuyaoCast, due: Due, isSlow: boolean): string {
  const day = nearestDay(cast, due)
  const month = isSlow && nextMonth(cast, due)
  return [
    `${due.why}：${daysOf(due)}`,
    day && `，最近是${day}`,
    month && `；放到月份上是${month.branch}月，${nearDateText(month, cast.at!)}${month.term}起`,
    '。',
  ]
    .filter((part) => !!part)
    .join('')
}

/** Where nobody tapped it, the words may tell whether a man or a woman asks. */
const askerIn = (text: string): LiuyaoGender => {
  const isWoman = readQuestion(text)?.isWoman
  return isWoman === undefined ? '' : isWoman ? 'female' : 'male'
}

export function buildReading(cast: LiuyaoCast, text: string, tapped: LiuyaoGender): LiuyaoJieshuoAnswer {
  const gender = tapped || askerIn(text)
  const matter = readMatter(text, gender)
  const figure = figureOf(cast)
  const useful = findUsefulLine(figure, matter)
  const question = { figure, matter, useful }
  const reasons = judge(question)
  // A branch that has been told isn't worth a second sentence.
  const allDues = findDues(figure, useful, {
    isGood: isHopeful(reasons),
    ignored: relievingLines(question),
  }).filter(
    ({ branches: [first] }, at, all) => !all.slice(0, at).some(({ branches }) => branches.includes(first!)),
  )
  const inTime = withinSpan(cast, allDues, text)
  // What waits for one line isn't due by another, though only that one falls into the span.
  const timed = useful.waitsFor && inTime[0]?.due !== allDues[0] ? [] : inTime
  const dues = timed.length ? timed.map(({ due }) => due) : allDues
  const expectations = timed.length
    ? // An hour or a month fills what is void, though only a day ends the decade.
      timed.map(({ due, when }) => `${due.why.replace('出空', '填实')}：${when}。`)
    : dues.map((due, at) =>
        tellDue(cast, due, at === 0 && slow.includes(matter.kind) && !ofOneDay.test(text)),
      )
  const when = timed[0]?.when ?? (nearestDay(cast, dues[0]!) || daysOf(dues[0]!))
  const { verdict, outcome, byWeight, grade } = judgeAll(matter, figure, useful.line, reasons, when)
  const asked = readQuestion(text)
  const reading: LiuyaoJieshuoAnswer = {
    answer: asked
      ? answerCast({ question: asked, matter, useful: useful.line, reasons: byWeight, grade, when })
      : null,
    category: { name: matter.kind },
    theoryCard: {
      categoryName: matter.kind,
      hitKeyword: matter.keyword,
      categoryFallback: !matter.kind,
      // Nothing is known by which sex and moving lines would tell the matter.
      suggestedName: '',
      suggestedReason: '',
      yongShenList: [useful.line, useful.waitsFor].flatMap((line) => line?.name ?? []),
    },
    flow: {
      verdict,
      siDuan: {
        section1: { narrative: standsFor(matter, gender) + useful.told },
        section2: { narrative: `${tellReasons(reasons)}合起来看，${outcome}。` },
        section3: { narrative: expectations.slice(0, 2).join('') },
      },
      narrative: {
        speedDraw: '',
        anchors: [],
        yingQi: { lines: dues.map(({ rule }, at) => ({ rule, expect: expectations[at]! })), note: '' },
      },
      zongHe: null,
    },
  }
  return asked && isBeyondCharts(asked) ? withoutOutcome(reading) : reading
}

/** Neither an outcome nor a day may stand below a question that no chart answers. */
function withoutOutcome({ flow, ...reading }: LiuyaoJieshuoAnswer): LiuyaoJieshuoAnswer {
  const { siDuan, narrative, verdict } = flow
  return {
    ...reading,
    flow: {
      ...flow,
      verdict: { ...verdict, headline: '', keyReasons: [], actionable: '' },
      siDuan: { ...siDuan, section2: { narrative: '' }, section3: { narrative: '' } },
      narrative: { ...narrative, yingQi: { lines: [], note: '' } },
    },
  }
}
