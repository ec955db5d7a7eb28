import type { LiurenOptions, LiurenViewAnswer } from '../../../contracts/liuren.ts'
import { horseBranch, mod, pillarAt } from '../../calendar/ganzhi.ts'
import { lunarDateAt, lunarDayText } from '../../calendar/lunar-date.ts'
import { addMinutes, solarText, twoDigits, type Moment } from '../../calendar/moment.ts'
import { monthGeneral } from '../../calendar/month-general.ts'
import { pillarsBySun, pillarYear, yearPillar } from '../../calendar/pillars.ts'
import { termAt, termRange } from '../../calendar/solar-terms.ts'
import { readQuestion } from '../../questions/question.ts'
import { drawBoard, resultOf } from './board.ts'
import { analyse, explain, judge, type Verdict } from './judgement.ts'
import { layLesson } from './lesson.ts'
import { readMatters } from './matters.ts'
import { nameLesson } from './names.ts'
import { findPatterns } from './patterns.ts'
import { readLesson } from './reading.ts'
import { spiritGroups, spiritsOf } from './spirits.ts'

export interface LiurenCast {
  moment: Moment
  /** Minutes by which a sundial, whose time the moment is, was ahead of standard time. */
  sunAhead?: number
  isMale: boolean
  /** Undefined when nobody knows it. */
  birthYear?: number
  matter: string
  options: LiurenOptions
}

/**
 * 行年: a man's first year is 丙寅 and each year goes on by one, a woman's is 壬申 and goes back. The age counts a
 * newborn as one, and grows with the year pillar.
 */
function yearOfLife(age: number, isMale: boolean): string {
  if (age < 1) return ''
  return `${pillarAt(isMale ? 2 + age - 1 : mod(8 - age + 1, 60))}（${age}岁）`
}

export function liurenView({
  moment,
  sunAhead = 0,
  isMale,
  birthYear,
  matter,
  options,
}: LiurenCast): LiurenViewAnswer {
  const standard = addMinutes(moment, -sunAhead)
  const pillars = pillarsBySun(standard, moment)
  const general = monthGeneral(standard, options.huanJiangType === 'jiaojie' ? 'jieqi' : 'zhongqi')
  const birth = birthYear === undefined ? '' : yearPillar(birthYear)
  const lesson = layLesson(
    { pillars, general: general.branch, birth },
    { school: options.guirenQiufa, dayNight: options.guishenType, wading: options.shehaiType },
  )
  const { voids, decadeHead, branch } = lesson
  const lunar = lunarDateAt(moment)
  const names = nameLesson(lesson)
  const patterns = findPatterns(lesson)
  const question = readQuestion(matter)
  const verdict = judge(lesson, patterns, question, moment)
  const spirits = spiritGroups(lesson)

  return {
    result: resultOf(
      lesson,
      {
        solar: `${solarText(moment)} ${twoDigits(moment.hour)}:${twoDigits(moment.minute)}`,
        yueJiang: general.name,
        zhanShi: pillars.hour[1]!,
        jieqi: termAt(standard).name,
        yongShen: '',
      },
      Object.fromEntries(spiritsOf(lesson).map(({ name, at }) => [name, at])),
    ),
    sizhu: {
      yearGan: pillars.year[0]!,
      yearZhi: pillars.year[1]!,
      monthGan: pillars.month[0]!,
      monthZhi: pillars.month[1]!,
      dayGan: pillars.day[0]!,
      dayZhi: pillars.day[1]!,
      hourGan: pillars.hour[0]!,
      hourZhi: pillars.hour[1]!,
    },
    lunarDate: lunarDayText(lunar),
    lunarMonth: lunar.month,
    jieqiInfo: termRange(standard),
    nianMing: birth,
    xingNian: birthYear === undefined ? '' : yearOfLife(pillarYear(standard) - birthYear + 1, isMale),
    kongWang: voids,
    maXingDisplay: horseBranch(branch),
    juInfo: `${general.branch}将${pillars.hour[1]}时`,
    xunKongInfo: `甲${decadeHead}旬，${voids}空`,
    ...drawBoard(lesson),
    yinpanSanChuan: null,
    keTiNames: names.map(({ name }) => name),
    ...(question?.isBeyondCharts
      ? untold(verdict)
      : {
          jieShuo: readLesson(lesson, names, patterns),
          shixiangList: readMatters(lesson, patterns, question),
          duanKeAnalysis: analyse(lesson, names, patterns, spirits, verdict),
          duanyuMatch: explain(lesson, verdict),
        }),
    jiyingQianData: null,
    shenshaGroups: spirits,
    answer: verdict.answer,
  }
}

/** Whoever asks what no lesson may answer is told neither its outcome nor how love or money go. */
const untold = ({ toneLabel, headline }: Verdict) => ({
  jieShuo: null,
  shixiangList: [],
  duanKeAnalysis: null,
  duanyuMatch: { verdict: { toneLabel, headline }, analysis: [], warnings: [] },
})
