import type { VipReportBlock, VipReportBoard, VipReportCard } from '../../../contracts/life-report.ts'
import { vipReportSections, type VipReportSectionId } from '../../../contracts/life-report.ts'
import { entryOf } from '../../../contracts/read.ts'
import { branchElement, elements, stemElement, tenGod } from '../../calendar/ganzhi.ts'
import { say, type Line } from '../../classics/listener.ts'
import { dayMasters } from '../../methods/fortune/day-themes.ts'
import { elementSenses } from '../../methods/judgement/element-senses.ts'
import { gradePillar } from '../../methods/judgement/grades.ts'
import { currentPeriod, weightOf, type Family } from '../../methods/judgement/judged.ts'
import { focusAt, focusOfPeriod, halfPaces, luckReadings } from '../../methods/judgement/luck.ts'
import { strengthTexts } from '../../methods/judgement/plain-words.ts'
import { knownPillars } from '../../methods/judgement/signs.ts'
import { positionNames, tellWeight } from '../../methods/judgement/telling.ts'
import { card, detail, section } from '../cards.ts'
import { isChild, listenerOf, type Person } from '../person.ts'

export const boards = (person: Person): VipReportBoard[] =>
  section(
    'overview',
    pillarsCard(person),
    helpCard(person),
    strengthCard(person),
    elementsCard(person),
    periodCard(person),
    focusCard(person),
    basisCard(person),
    periodsCard(person),
  )

function pillarsCard({ judged: { pillars }, isSummerTime }: Person): VipReportCard {
  const day = pillars.day[0]!
  const items = knownPillars(pillars).map(([position, pillar]) => ({
    lab: `${positionNames[position]}柱`,
    gz: pillar,
    ss: position === 'day' ? '日主' : tenGod(day, pillar[0]!),
  }))
  return card(
    '你的八字',
    `你${dayMasters[day]}`,
    [
      `日柱的天干代表自己，你是${day}${stemElement(day)}`,
      isSummerTime ? '出生那天实行夏令时，已减去一小时排盘' : '',
      pillars.hour ? '' : '时辰未知，只看年、月、日三柱',
    ].filter(Boolean),
    { type: 'pillars', items },
  )
}

function helpCard({ judged: { useful, pillars } }: Person): VipReportCard {
  const { yong, xi } = useful
  return card(
    '什么最帮你',
    `${yong}最帮你，${xi}其次。${elementSenses[yong]!.side}的人和事多给你机会，${elementSenses[xi]!.side}也不错。`,
    [`日主${pillars.day[0]}生在${pillars.month[1]}月`, ...useful.basis],
  )
}

/** What a strong group of ten gods is good for. */
const gifts: Record<Family, string> = {
  比: '独立和义气',
  食: '表达和手艺',
  财: '务实和会打理',
  官: '守信和担当',
  印: '学识和名声',
}

function strengthCard({ judged }: Person): VipReportCard {
  const { strength, special, useful } = judged
  const most = (Object.keys(gifts) as Family[]).reduce((one, other) =>
    weightOf(judged, other) > weightOf(judged, one) ? other : one,
  )
  return special
    ? card(
        '力量在哪里',
        `你顺着大势走最有力。看准一个方向，跟着${useful.yong}一类的事走，比样样自己来更省力。`,
        [special.name, ...special.basis],
      )
    : card('力量在哪里', `${strengthTexts[strength.level]}。最拿得出手的是${gifts[most]}。`, [
        strength.level,
        ...strength.basis,
        `十神里${tellWeight(judged, most)}最重`,
      ])
}

/** "火", "火和金", "火、金和水" */
const listed = (names: string[]) => names.join('、').replace(/、(?=[^、]*$)/, '和')

function elementsCard({ judged: { pillars } }: Person): VipReportCard {
  const signs = knownPillars(pillars).flatMap(([, [stem, branch]]) => [
    stemElement(stem!),
    branchElement(branch!),
  ])
  const counts = elements.map((name) => ({ name, val: signs.filter((sign) => sign === name).length }))
  const most = Math.max(...counts.map(({ val }) => val))
  const named = (val: number) => counts.filter((count) => count.val === val).map(({ name }) => name)
  const missing = named(0)
  const bars: VipReportBlock = {
    type: 'wuxing',
    items: counts.map(({ name, val }) => ({ name, val, pct: Math.round((val / signs.length) * 100) })),
  }
  return card(
    '五行多少',
    `${listed(named(most))}${named(most).length > 3 ? '一样多' : '最多'}，${missing.length ? `不见${listed(missing)}` : '五行都有'}。`,
    [`四柱的天干与地支各算一个，共${signs.length}个`, '多少不等于好坏，要看哪一样帮得上你'],
    bars,
  )
}

const paces: Record<string, Line> = {
  顺: { text: '想做的事，挑年运顺的那年动手', late: '精神好，事情顺心' },
  平顺: { text: '一步一步来就有进展', late: '平稳顺心' },
  平: { text: '有得有失，先做拿得准的', late: '有得有失' },
  缓: { text: '慢一点没关系，先把手上的做好', late: '慢慢来，不赶时间' },
  守: { text: '先守好已有的，底子打厚了再往外走', late: '费神的事放一放，多歇息' },
}

function periodCard(person: Person): VipReportCard | undefined {
  const { judged } = person
  const period = currentPeriod(judged)
  if (!period || isChild(person)) return undefined
  const { pillar, startYear, endYear } = period
  const { grade, main, betterHalf } = gradePillar(judged, pillar, 'luck')
  const listener = listenerOf(person)
  const pace = say(listener, betterHalf ? halfPaces[betterHalf].ahead : paces[grade]!)
  return card('现在这十年', `重心在${focusAt(listener.ages[0]!, main.god)}，${pace}。`, [
    `${startYear}到${endYear}年走${pillar}大运`,
    `地支${pillar[1]}中的${main.stem}是${main.god}`,
  ])
}

const focuses: Record<string, VipReportSectionId> = {
  career: 'career',
  money: 'money',
  relationships: 'relationships',
  growth: 'learning',
}

function focusCard({ context }: Person): VipReportCard | undefined {
  const wanted = entryOf(focuses, context.focus ?? '')
  return wanted && card('先看哪里', `先看“${vipReportSections[wanted]}”。`, ['这是你填写的优先关注'])
}

function basisCard(person: Person): VipReportCard {
  const { useful, pattern, special, strength } = person.judged
  const { yong, xi, ji, chou, xian } = useful
  return detail('强弱、格局与喜忌', {
    type: 'kv',
    items: [
      ...(special ? [] : [{ k: '强弱', v: strength.level }]),
      { k: '格局', v: special?.name ?? `${pattern.name}，${pattern.grade}` },
      { k: '依据', v: (special ?? pattern).basis.join('；') },
      { k: '喜忌', v: `用${yong}，喜${xi}，闲${xian}，仇${chou}，忌${ji}` },
    ],
  })
}

function periodsCard(person: Person): VipReportCard | undefined {
  const periods = luckReadings(person.judged)
  if (!periods.length) return undefined
  const current = currentPeriod(person.judged)
  return detail('每十年一步大运', {
    type: 'years',
    items: periods.map(({ pillar, startYear, endYear, startAge, grade }, at) => ({
      y: startYear,
      gz: pillar,
      on: pillar === current?.pillar,
      text: `${startAge}岁起，到${endYear}年：${grade}。${focusOfPeriod(person.judged, person.judged.periods[at]!)}`,
    })),
  })
}
