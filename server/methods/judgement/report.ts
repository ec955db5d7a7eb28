import { lunduanSubSections } from '../../../contracts/bazi/lunduan-domains.ts'
import {
  yingqiEvents,
  type LunduanPeakTiming,
  type LunduanReadingItem,
  type LunduanSection,
  type LunduanTone,
} from '../../../contracts/bazi/lunduan.ts'
import { ofGrownUps, say } from '../../classics/listener.ts'
import { calledLevel, careerOf, wealthOf } from './estimates.ts'
import { headingOf } from './headings.ts'
import { listenerIn, type Judged } from './judged.ts'
import { readingOf } from './reading.ts'
import { statementsOn } from './themes.ts'
import { yingqiCombo } from './timing.ts'

/** What the screens of the judgement say, as plain text. Each line is followed by what it rests on. */

export type Chapter = [title: string, lines: string[]]

const tones: Record<LunduanTone, string> = { ji: '吉', xiong: '忌', zhong: '平' }
const reasons = (basis: string[]) => (basis.length ? [`  依据：${basis.join('；')}`] : [])

const statementLines = ({ tone, text, basis }: { tone: LunduanTone; text: string; basis: string[] }) => [
  `[${tones[tone]}] ${text}`,
  ...reasons(basis),
]

function classicLines({ text, basis, reading }: LunduanReadingItem): string[] {
  return [
    `[${reading!.title}] ${text}`,
    `  经文：${basis.join('；')}（${reading!.condition}）`,
    `  本盘：${reading!.evidence.join('；')}`,
  ]
}

function sectionChapter({ title, overview, items }: LunduanSection): Chapter {
  const lines = items.flatMap((item) => (item.reading ? classicLines(item) : statementLines(item)))
  return [title, [...overview, ...lines]]
}

const peakLine = (what: string, { periods, note }: LunduanPeakTiming) =>
  periods.length
    ? `${what}最好的阶段：${periods
        .map(
          ({ pillar, startAge, endAge, startYear, endYear }) =>
            `${startAge}–${endAge}岁（${pillar}运，${startYear}–${endYear}年）`,
        )
        .join('、')}`
    : `${what}：${note}`

function estimateLines(judged: Judged): string[] {
  const [wealth, career] = [wealthOf(judged), careerOf(judged)]
  return [
    `${calledLevel('财富', wealth.level)}：${wealth.duanyu}`,
    peakLine('财运', wealth.peakTiming),
    `${calledLevel('事业', career.level)}：${career.duanyu}`,
    say(
      { ...listenerIn(judged, judged.nowYear), hearsWholeLife: true },
      ofGrownUps(`适合${career.titles.join('、')}；${career.industry}`),
    ),
    peakLine('事业', career.peakTiming),
  ]
}

/** All five tabs, but for the list of references. */
export function judgementChapters(judged: Judged): Chapter[] {
  const { summary, judgement, sections, monthVerse, dayun, currentDayun, liunian } = readingOf(judged)
  const { strength, geju, special, yongshen } = judgement
  return [
    ['命局总评', summary],
    [
      '推导依据',
      [
        `旺衰：${strength.basis.join('；')}`,
        `格局：${[...geju.basis, ...geju.ok, ...geju.bad, ...geju.save, ...(special?.basis ?? [])].join('；')}`,
        `用神：${yongshen.basis.join('；')}`,
      ],
    ],
    ['财富与事业', estimateLines(judged)],
    ...sections.map(sectionChapter),
    [monthVerse!.title, [monthVerse!.verse, ...monthVerse!.evidence, monthVerse!.note]],
    [
      '大运走势',
      dayun.flatMap(({ pillar, startYear, endYear, startAge, grade, text, notes }) => [
        `${pillar} ${startYear}–${endYear}年，${startAge}岁起：${grade}${pillar === currentDayun ? ' ← 当前' : ''}`,
        ...[text, ...notes].map((line) => `  ${line}`),
      ]),
    ],
    [
      '近年流年',
      liunian.flatMap(({ year, pillar, grade, focus, signals }) => [
        `${year}${pillar}：${grade}。${focus}`,
        ...signals.map(({ domain, text, basis }) => `  ${domain}：${text}（${basis}）`),
      ]),
    ],
    [
      '应期',
      yingqiCombo(judged).candidates.flatMap(({ year, ganzhi, age, event, duanyu, matches }) => [
        `${year}年${ganzhi}，${age}岁，${yingqiEvents[event]!.label}：${duanyu}`,
        ...reasons(matches.flatMap(({ evidence }) => evidence)),
      ]),
    ],
  ]
}

/** The statements by fields of life (命书综述), in the order of the page. */
export function referenceChapters(judged: Judged): Chapter[] {
  const statements = statementsOn(judged)
  return Object.entries(lunduanSubSections).flatMap(([field, headings]) =>
    Object.entries(headings).map(([key, heading]): Chapter => {
      const found = statements.filter(({ theme, subCategory }) => theme === field && subCategory === key)
      return [found[0] ? headingOf(judged, found[0]) : heading, found.flatMap(statementLines)]
    }),
  )
}
