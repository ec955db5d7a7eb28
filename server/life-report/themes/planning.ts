import type { VipReportBoard, VipReportCard } from '../../../contracts/life-report.ts'
import { branchRelation } from '../../calendar/branch-relations.ts'
import { addDays, momentAt, monthDayText } from '../../calendar/moment.ts'
import { fourPillars, yearPillar } from '../../calendar/pillars.ts'
import { termFrom } from '../../calendar/solar-terms.ts'
import { say, type Line, type Listener } from '../../classics/listener.ts'
import { yearSpiritAt } from '../../methods/bazi/year-spirits.ts'
import { gradePillar } from '../../methods/judgement/grades.ts'
import type { Judged, PillarGrade } from '../../methods/judgement/judged.ts'
import { card, detail, section } from '../cards.ts'
import { listenerOf, type Person } from '../person.ts'
import { firstMonth } from '../times.ts'
import { yearText, type Luck } from '../year-texts.ts'

/** The next years and months. Judgement has five grades; here they are three, and the last of them is an advice. */

const luckOf = ({ tone }: PillarGrade): Luck => (tone === 'ji' ? '吉' : tone === 'zhong' ? '平' : '宜守')

interface Graded {
  pillar: string
  luck: Luck
  graded: PillarGrade
}

function gradeOf(judged: Judged, pillar: string): Graded {
  const graded = gradePillar(judged, pillar, 'year')
  return { pillar, graded, luck: luckOf(graded) }
}

export function boards(person: Person): VipReportBoard[] {
  const { judged, cast } = person
  const years = Array.from({ length: 5 }, (_, at) => {
    const year = cast.now.year + at
    return { year, ...gradeOf(judged, yearPillar(year)) }
  })
  return section('planning', yearsCard(person, years), monthsCard(person), gradesCard(years))
}

interface Time {
  name: string
  luck: Luck
}

/** "2月、3月", "6月到10月" */
function listTimes(times: Time[], wanted: Luck): string {
  const runs: string[][] = []
  for (const [at, { name, luck }] of times.entries()) {
    if (luck !== wanted) continue
    if (times[at - 1]?.luck === wanted) runs.at(-1)!.push(name)
    else runs.push([name])
  }
  return runs.map((run) => (run.length > 2 ? `${run[0]}到${run.at(-1)}` : run.join('、'))).join('、')
}

/** What to do in good times, and in the others. */
const uses: Record<'good' | 'quiet', Line> = {
  good: {
    text: '大事放在这时候',
    child: '想学的新东西放在这时候',
    youth: '要紧的考试和比赛放在这时候',
    late: '想见的人、想去的地方放在这时候',
  },
  quiet: { text: '用来打底', child: '照常作息就好', youth: '用来打底', late: '多歇一歇' },
}

/** The good ones of these times; or else those that are at least even. */
function tellBest(times: Time[], listener: Listener): string {
  const [good, even, quiet] = [listTimes(times, '吉'), listTimes(times, '平'), listTimes(times, '宜守')]
  const [forGood, forQuiet] = [say(listener, uses.good), say(listener, uses.quiet)]
  if (good && !even && !quiet) return '一路都顺，想做的事不必等。'
  if (good) return `${good}最顺，${forGood}${quiet && `；${quiet}${forQuiet}`}。`
  return even ? `${even}最平稳，其余时候${forQuiet}。` : `这段时间不急着往外走，${forQuiet}。`
}

/** The day's branch is the home: what the year's branch does to it. */
function homeNote(pillar: string, { judged }: Person): string {
  const relation = branchRelation(pillar[1]!, judged.pillars.day[1]!)
  if (relation === '六合') return '家里和顺，适合一起出门走走。'
  return relation === '六冲' ? '住处会有些变动，早点安排就从容。' : ''
}

/** What the year's spirit (岁前十二神) advises, where it doesn't speak against the year's luck. */
function adviceOf(pillar: string, luck: Luck, birthBranch: string): string {
  const { name, advice } = yearSpiritAt(pillar[1]!, birthBranch)
  // They advise on weddings and illness.
  if (['太阴', '病符'].includes(name)) return ''
  const isGood = ['太阳', '龙德', '福德'].includes(name)
  return luck === '平' || isGood === (luck === '吉') ? advice : ''
}

function yearsCard(person: Person, years: (Graded & { year: number })[]): VipReportCard {
  const birthBranch = person.judged.pillars.year[1]!
  return card(
    '往后五年',
    tellBest(
      years.map(({ year, luck }) => ({ name: `${year}年`, luck })),
      listenerOf(person),
    ),
    ['每年从立春算起', '看流年的干支合不合你的喜用'],
    {
      type: 'years',
      items: years.map(({ year, pillar, luck, graded }, at) => {
        const text = say(listenerOf(person, at), yearText(graded.stem.god, luck), {
          text: adviceOf(pillar, luck, birthBranch),
          child: '',
          late: '',
        })
        return { y: year, gz: pillar, text: text + homeNote(pillar, person), lk: luck, on: at === 0 }
      }),
    },
  )
}

/** Twelve months by the solar terms. */
function monthsCard(person: Person): VipReportCard {
  const { judged, cast } = person
  const first = firstMonth(cast.now)
  const months = Array.from({ length: 12 }, (_, at) => {
    const begins = momentAt(termFrom(first, at * 2).at)
    // The day after it begins lies in it for certain.
    const { month: pillar } = fourPillars({ ...addDays(begins, 1), hour: 12, minute: 0 })
    return { name: `${begins.month}月`, begins, ...gradeOf(judged, pillar) }
  })
  const { begins, pillar } = months[0]!
  return card(
    '接下来十二个月',
    tellBest(months, listenerOf(person)),
    [`每月从节气那天算起，第一个是${monthDayText(begins)}起的${pillar}月`],
    { type: 'months', items: months.map(({ name, luck }) => ({ text: `${name} ${luck}`, lk: luck })) },
  )
}

/** For whoever checks: the grades as the judgement has them. */
const gradesCard = (years: (Graded & { year: number })[]): VipReportCard =>
  detail('流年怎么定的', {
    type: 'kv',
    items: years.map(({ year, pillar, graded: { grade, stem, main } }) => ({
      k: `${year}年${pillar}`,
      v: `${grade}：天干${stem.stem}是${stem.god}（${stem.tag}），地支${pillar[1]}中${main.stem}是${main.god}（${main.tag}）`,
    })),
  })
