import { yingqiEvents } from '../../../../contracts/bazi/lunduan.ts'
import { ageIn, currentPeriod, isChild, type Judged } from '../judged.ts'
import { luckReadings } from '../luck.ts'
import type { Draft } from '../themes.ts'
import { yingqiCombo } from '../timing.ts'

/** The luck period in force, the next one, and the years that are still to come. */
export const statements = (judged: Judged): Draft[] => [...periods(judged), ...keyYears(judged)]

function periods(judged: Judged): Draft[] {
  const current = currentPeriod(judged)
  const readings = luckReadings(judged)
  const at = readings.findIndex(({ startYear }) => startYear === current?.startYear)
  if (at < 0) return []
  return readings.slice(at, at + 2).map(({ pillar, startYear, endYear, tone, text, basis }, place) => ({
    theme: 'fortune',
    subCategory: 'current',
    source: '大运分析',
    tone,
    text,
    basis,
    title: place ? `下一步${pillar}运` : `现行${pillar}运`,
    timing: `${startYear}–${endYear}年`,
  }))
}

const tones = { good: 'ji', risk: 'xiong', suiyun: 'zhong' } as const

function keyYears(judged: Judged): Draft[] {
  const { nowYear } = judged
  // Nobody plans a child's old age. Whoever wants to look finds all of them among the years (大运流年).
  const last = nowYear && isChild(ageIn(judged, nowYear)) ? nowYear + 20 : Infinity
  const ahead = yingqiCombo(judged).candidates.filter(({ year }) => year >= nowYear && year <= last)
  // The same happens in several years: it is said once, with all of them. A child's years have words of their own.
  const told = new Map(ahead.map(({ event, duanyu }) => [event + duanyu, event]))
  return [...told].map(([key, event]) => {
    const { label, group } = yingqiEvents[event]!
    const own = ahead.filter((each) => each.event + each.duanyu === key)
    const years = own.map(({ year, ganzhi, age }) =>
      own.length > 1 ? `${year}年（${age}岁）` : `${year}年${ganzhi}，${age}岁`,
    )
    return {
      theme: 'fortune',
      subCategory: 'keyyear',
      source: '流年分析',
      title: label,
      tone: tones[group],
      text: `${years.join('、')}：${own[0]!.duanyu}`,
      basis: own.flatMap(({ year, matches }) =>
        matches.map(({ evidence }) => (own.length > 1 ? `${year}年：` : '') + evidence.join('，')),
      ),
      timing: `${own[0]!.year}年`,
    }
  })
}
