import type { LiuyaoGender, LiuyaoJieshuoAnswer } from '../../../contracts/liuyao.ts'
import { dayNumber, nearDateText, type SolarDate } from '../../calendar/moment.ts'
import { readQuestion, type Question } from '../../questions/question.ts'
import type { When } from '../../questions/when.ts'
import { answerCast } from './answer.ts'
import type { LiuyaoCast } from './cast.ts'
import { judge, relievingLines } from './judgement.ts'
import { figureOf } from './lines.ts'
import { readMatter, type Matter, type MatterKind } from './matter.ts'
import type { Reason } from './strength.ts'
import { findDues, hoursOfDay, monthOfYear, nextDay, nextMonth, type Due } from './timing.ts'
import { findUsefulLine } from './useful-line.ts'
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

const whenOf = ({ at }: LiuyaoCast, date: SolarDate, text: string): When => ({
  text,
  days: dayNumber(date) - dayNumber(at!),
})

const daysOf = ({ branches }: Due) => branches.map((branch) => `${branch}日`).join('、')

/** "1月5日（甲申）", or undefined when the date of the cast isn't known. */
function nearestDay(cast: LiuyaoCast, due: Due): When | undefined {
  const day = nextDay(cast, due)
  return day ? whenOf(cast, day, `${nearDateText(day, cast.at!)}（${day.pillar}）`) : undefined
}

const ofOneDay = /[今明][天日早晚夜]/

/** What is asked for a day comes at an hour of it, what is asked for a year in one of its months. */
const spans: [words: RegExp, within: (cast: LiuyaoCast, due: Due) => When | undefined][] = [
  [/今[天日晚早夜]/, (cast, due) => inHours(cast, due, 0)],
  [/明[天日早晚]/, (cast, due) => inHours(cast, due, 1)],
  [/今年|年内|年底|全年|[上下]半年/, (cast, due) => inMonth(cast, monthOfYear(cast, due, 0))],
  [/明年|来年/, (cast, due) => inMonth(cast, monthOfYear(cast, due, 1))],
]

function inHours(cast: LiuyaoCast, due: Due, days: number): When | undefined {
  const hours = hoursOfDay(cast, due, days)
  return hours.length ? { text: hours.map((branch) => `${branch}时`).join('、'), days } : undefined
}

const inMonth = (cast: LiuyaoCast, month: ReturnType<typeof monthOfYear>): When | undefined =>
  month
    ? whenOf(cast, month, `${month.branch}月（${nearDateText(month, cast.at!)}${month.term}起）`)
    : undefined

/** When each cause is due within the span that the question names. Empty when it names none, or nothing falls into it. */
function withinSpan(cast: LiuyaoCast, dues: Due[], text: string): { due: Due; when: When }[] {
  const [, within] = spans.find(([words]) => words.test(text)) ?? []
  return dues.flatMap((due) => {
    const when = within?.(cast, due)
    return when ? { due, when } : []
  })
}

/** Matters that take months rather than days. */
const slow: MatterKind[] = ['婚姻', '考试', '工作', '官非', '孕育']

function tellDue(cast: LiuyaoCast, due: Due, isSlow: boolean): string {
  const day = nearestDay(cast, due)
  const month = isSlow && nextMonth(cast, due)
  return [
    `${due.why}：${daysOf(due)}`,
    day && `，最近是${day.text}`,
    month && `；放到月份上是${month.branch}月，${nearDateText(month, cast.at!)}${month.term}起`,
    '。',
  ]
    .filter((part) => !!part)
    .join('')
}

/** Where nobody tapped it, the words may tell whether a man or a woman asks. */
const askerIn = (question: Question | undefined): LiuyaoGender =>
  question?.isWoman === undefined ? '' : question.isWoman ? 'female' : 'male'

export function buildReading(cast: LiuyaoCast, text: string, tapped: LiuyaoGender): LiuyaoJieshuoAnswer {
  const asked = readQuestion(text)
  const gender = tapped || askerIn(asked)
  const matter = readMatter(asked, text, gender)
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
  const isSlow = slow.includes(matter.kind) && !ofOneDay.test(text)
  const expectations = timed.length
    ? // An hour or a month fills what is void, though only a day ends the decade.
      timed.map(({ due, when }) => `${due.why.replace('出空', '填实')}：${when.text}。`)
    : dues.map((due, at) => tellDue(cast, due, at === 0 && isSlow))
  const when = timed[0]?.when ??
    (isSlow ? inMonth(cast, nextMonth(cast, dues[0]!)) : undefined) ??
    nearestDay(cast, dues[0]!) ?? { text: daysOf(dues[0]!), days: 0 }
  const { verdict, outcome, byWeight, grade } = judgeAll(matter, figure, useful.line, reasons, when.text)
  const reading: LiuyaoJieshuoAnswer = {
    answer: asked
      ? answerCast({
          question: asked,
          matter,
          useful: useful.line,
          reasons: byWeight,
          grade,
          when,
          castOn: cast.at,
        })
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
  return asked?.isBeyondCharts ? withoutOutcome(reading) : reading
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
