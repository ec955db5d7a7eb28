import { boundBranch } from '../../calendar/branch-relations.ts'
import { branches, hourBranch, pillarPosition } from '../../calendar/ganzhi.ts'
import { addMinutes, readMoment, readSunAhead, type Moment } from '../../calendar/moment.ts'
import { monthGeneral } from '../../calendar/month-general.ts'
import { pillarsBySun } from '../../calendar/pillars.ts'
import { termRange } from '../../calendar/solar-terms.ts'
import { badField } from '../../frame/call.ts'
import type { PlacesCast } from './lesson.ts'

export interface Cast extends PlacesCast {
  /** Undefined without a date. */
  at?: Moment
  /** Branches. "" when the request names none: the spirits that follow from them are then left out. */
  month: string
  year: string
  /** The solar term in force with its times, "" without a date. */
  term: string
}

type Input = Record<string, unknown>

/** One of the words that the page sends; an absent one is the first. */
function choice<const Words extends string[]>(value: unknown, label: string, ...words: Words): Words[number] {
  if (value === undefined || value === null || value === '') return words[0]!
  const known = words.find((word) => word === value)
  if (!known) throw badField(label)
  return known
}

function readBranch(value: unknown, label: string): string {
  if (typeof value !== 'string' || !branches.includes(value)) throw badField(label)
  return value
}

export function readCast(input: Input): Cast {
  const settings = {
    earth: readBranch(input.difen, '地分'),
    school:
      choice(input.guirenMode, '贵人求法', 'niuyang', 'jianniuyang') === 'niuyang'
        ? ('jiawugeng' as const)
        : ('jianniuyang' as const),
    dayNight: choice(input.guishenType, '贵神类型', 'maoyou', 'day', 'night'),
  }
  const mode = choice(input.huanjiangMode, '换将方式', 'jiaojie', 'zhongqi')
  return { ...settings, ...(input.year ? momentOf(input, mode) : pillarsOf(input)) }
}

/** Term, general and month pillar change at a minute, everywhere at once: they are found from standard time itself. */
function momentOf(input: Input, mode: 'jiaojie' | 'zhongqi') {
  const moment = readMoment(input, '时间')
  const standard = addMinutes(moment, -readSunAhead(input.sunAhead))
  const pillars = pillarsBySun(standard, moment)
  return {
    at: moment,
    day: pillars.day,
    month: pillars.month[1]!,
    year: pillars.year[1]!,
    hour: hourBranch(moment.hour),
    general: monthGeneral(standard, mode === 'zhongqi' ? 'zhongqi' : 'jieqi').branch,
    term: termRange(standard),
  }
}

/** A plate of another method has pillars only; the general is then the branch that the month's binds itself to. */
function pillarsOf(input: Input) {
  const day = `${String(input.dayGan)}${String(input.dayZhi)}`
  if (pillarPosition(day) < 0) throw badField('日柱')
  const month = readBranch(input.monthZhi, '月支')
  const year = input.yearZhi ? readBranch(input.yearZhi, '年支') : ''
  const hour = readBranch(input.hourZhi, '时支')
  return { day, month, year, hour, general: boundBranch(month), term: '' }
}
