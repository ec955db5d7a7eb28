import type {
  LunduanLuckReading,
  LunduanPeriod,
  LunduanTone,
  LunduanYearReading,
  LunduanYearSignal,
} from '../../../contracts/bazi/lunduan.ts'
import { stemsCombine } from '../../calendar/branch-relations.ts'
import { clashBranch, stemElement } from '../../calendar/ganzhi.ts'
import { elementRelation } from '../../calendar/element-relation.ts'
import { yearPillar } from '../../calendar/pillars.ts'
import { gradePillar, points } from './judge.ts'
import {
  ageIn,
  currentPeriod,
  isChild,
  isOld,
  periodIn,
  type Family,
  type GradedStem,
  type Judged,
} from './judged.ts'

/** How the ten-year periods and the single years go. */

export const rules = (stem: string, other: string): boolean =>
  elementRelation(stemElement(stem), stemElement(other)) === 'rules'

/** 天克地冲: the stems fight and the branches clash. */
export const opposes = ([stem, branch]: string, [other, otherBranch]: string): boolean =>
  (rules(stem!, other!) || rules(other!, stem!)) && clashBranch(branch!) === otherBranch

/** What a time turns on, by what its stem is to the day's, and where a clash with the month is felt. */
interface Stage {
  focus: Record<Family, string>
  ground: string
}

const childhood: Stage = {
  focus: {
    比: '玩伴与兄弟姐妹',
    食: '兴趣与表达',
    财: '动手与玩耍',
    官: '规矩与管教',
    印: '读书与长辈的照顾',
  },
  ground: '学校',
}

const working: Stage = {
  focus: {
    比: '同辈往来与开销',
    食: '表达与作品',
    财: '收入与感情',
    官: '责任与压力',
    印: '学习与长辈的支持',
  },
  ground: '工作',
}

const oldAge: Stage = {
  focus: {
    比: '老友往来与家用',
    食: '兴趣与口福',
    财: '积蓄与家里人',
    官: '作息与日常安排',
    印: '休养与读书',
  },
  ground: '起居',
}

const stageAt = (age: number | null): Stage => (isChild(age) ? childhood : isOld(age) ? oldAge : working)

/** The middle of the ten years decides. */
const stageOf = ({ startAge }: LunduanPeriod) => stageAt(startAge + 5)

/** What a luck period turns on; `family` is that of its branch's main stem. */
export const periodFocus = (period: LunduanPeriod, family: Family): string => stageOf(period).focus[family]

/** What a grade means. */
export const paces: Record<string, string> = {
  顺: '多有进展',
  平顺: '稳中有进',
  平: '有得有失',
  滞: '进展慢，宜守不宜攻',
  逆: '阻力大，少冒进，先保住已有的',
}

const signed = (score: number) => (score > 0 ? `+${score}` : String(score))

/** 庚为偏财，属金（用） */
const told = ({ stem, god, tag }: GradedStem) => `${stem}为${god}，属${stemElement(stem)}（${tag}）`

export function luckReadings(judged: Judged): LunduanLuckReading[] {
  const { day, month } = judged.pillars
  return judged.periods.map((period) => {
    const { pillar, startYear, endYear, startAge } = period
    const { score, grade, tone, stem, main } = gradePillar(judged, pillar, 'luck')
    const meetsDay = opposes(pillar, day) ? '返吟' : pillar === day ? '伏吟' : ''
    const clashesMonth = clashBranch(pillar[1]!) === month[1]
    return {
      ...{ pillar, startYear, endYear, startAge, tone, grade },
      text: `重心在${periodFocus(period, main.family)}，${paces[grade]}。天干${told(stem)}；地支${pillar[1]}中${told(main)}。`,
      notes: [
        ...(meetsDay
          ? [
              `大运${pillar}与日柱${day}${meetsDay === '返吟' ? '天克地冲' : '相同'}（${meetsDay}），家里人的事多留心。`,
            ]
          : []),
        ...(clashesMonth
          ? [`大运${pillar[1]}冲月令${month[1]}，${stageOf(period).ground}与住处容易变动，早作准备。`]
          : []),
      ],
      basis: [
        `大运重地支：天干${stem.stem}${signed(points[stem.tag])}，地支${pillar[1]}${signed(points[main.tag])}计两份，合计${signed(score)}`,
        ...(meetsDay ? ['三命通会：岁运与日相对谓之返吟，压日谓之伏吟，二者不利六亲'] : []),
      ],
    }
  })
}

/** Empty when no luck period is in force: in childhood, or when the hour isn't known. */
export function currentLuckLine(judged: Judged): string {
  const period = currentPeriod(judged)
  if (!period) return ''
  const { pillar, startYear, endYear } = period
  const { grade } = gradePillar(judged, pillar, 'luck')
  return `现行${pillar}大运（${startYear}–${endYear}年）：${grade}，${paces[grade]}。`
}

/** What the year's lord and the birth do to each other (三命通会, 论太岁). */
function yearSignals(judged: Judged, year: number): LunduanYearSignal[] {
  const { pillars, nowYear } = judged
  const pillar = yearPillar(year)
  const [stem, dayStem] = [pillar[0]!, pillars.day[0]!]
  const period = year === nowYear ? currentPeriod(judged) : periodIn(judged, year)
  const helpers = [pillars.year, pillars.month, pillars.hour, period?.pillar ?? '']
    .filter(Boolean)
    .map((each) => each[0]!)
  const signal = (domain: string, tone: LunduanTone, text: string, basis: string): LunduanYearSignal => ({
    ...{ domain, tone, text, basis },
  })
  const signals: (LunduanYearSignal | false)[] = []

  if (stemsCombine(dayStem, stem))
    signals.push(
      signal(
        '牵绊',
        'zhong',
        '事情容易被人情拖住，答应之前先想清楚。',
        `日干${dayStem}与岁干${stem}相合：晦气`,
      ),
    )
  else if (rules(dayStem, stem)) {
    const guard = helpers.find((helper) => rules(helper, dayStem))
    const bond = helpers.find((helper) => stemsCombine(helper, stem))
    const saved = [guard && `有${guard}制${dayStem}`, bond && `有${bond}合${stem}`].filter(Boolean)
    signals.push(
      signal(
        '人际',
        saved.length === 2 ? 'ji' : saved.length ? 'zhong' : 'xiong',
        saved.length === 2
          ? '敢说敢做，又有人从中调和，争取来的多半能成。'
          : saved.length
            ? '容易和管事的人起争执，好在有人劝得住。'
            : '容易和管事的人顶起来，话留三分，凭证留好。',
        [`日干${dayStem}克岁干${stem}：日犯岁君`, ...saved].join('，'),
      ),
    )
  } else if (rules(stem, dayStem))
    signals.push(
      signal(
        '压力',
        'zhong',
        '外来的要求多，先做最要紧的一件。',
        `岁干${stem}克日干${dayStem}：岁伤日干，其祸轻`,
      ),
    )

  signals.push(
    opposes(pillar, pillars.day) &&
      signal(
        '变动',
        'xiong',
        '变动来得急，合同、行程与住处都留些余地。',
        `流年${pillar}与日柱${pillars.day}天克地冲：征太岁`,
      ),
    pillar === pillars.year &&
      signal(
        '本命',
        'zhong',
        '六十年一回的本命干支，旧事会重提，身体宜检查一次。',
        `流年与年柱同为${pillar}：真太岁`,
      ),
    pillar === pillars.day &&
      signal(
        '自身',
        'zhong',
        '自己的事摆在前面，出头的机会与是非都多。',
        `流年与日柱同为${pillar}：日年相并`,
      ),
  )
  return signals.filter((each) => each !== false)
}

/** Two years back and two ahead, from the year of birth on. */
export function yearReadings(judged: Judged): LunduanYearReading[] {
  const { nowYear } = judged
  if (!nowYear) return []
  const years = [-2, -1, 0, 1, 2].map((away) => nowYear + away)
  return years
    .filter((year) => year >= nowYear || (ageIn(judged, year) ?? 1) > 0)
    .map((year) => {
      const age = ageIn(judged, year)
      const pillar = yearPillar(year)
      const { grade, tone, stem } = gradePillar(judged, pillar, 'year')
      return {
        ...{ year, pillar, grade, tone },
        focus: `重心在${stageAt(age).focus[stem.family]}，${paces[grade]}。`,
        // They speak of superiors, contracts and promises.
        signals: isChild(age) ? [] : yearSignals(judged, year),
        notes: [],
      }
    })
}
