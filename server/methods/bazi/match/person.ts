import { asRecord, type JsonRecord } from '../../../../contracts/read.ts'
import { askedRelation, relationOf, type Relation } from '../../../../contracts/relation.ts'
import { pillarPosition } from '../../../calendar/ganzhi.ts'
import { readMoment, readWhole, type Moment } from '../../../calendar/moment.ts'
import { Refusal } from '../../../frame/call.ts'
import { castBazi, type BaziCast } from '../cast.ts'

/** One of the two who are compared. */
export interface MatchParty {
  name: string
  cast: BaziCast
}

/** As what two people are matched: whoever asks for work means it, whatever their roles are. */
export function relationOfMatch(one: MatchParty, other: MatchParty, asked: JsonRecord): Relation {
  const isOfWork = asked.matchType === 'hezuo' || asked.matchType === 'hehuo'
  return relationOf(isOfWork ? 'work' : askedRelation(asked), one.cast.birth, other.cast.birth, one.cast.now)
}

/**
 * The pillars count as they were sent: they come from the person's own chart, whichever rule for midnight that has.
 * Without an hour pillar the hour is unknown.
 */
export function readParty(value: unknown, gender: unknown, role: string, now: Moment): MatchParty {
  const person = asRecord(value, role)
  const pillar = (name: string, label: string) => {
    const text = `${person[`${name}Gan`] ?? ''}${person[`${name}Zhi`] ?? ''}`
    if (pillarPosition(text) < 0) throw new Refusal(`${role}的${label}不正确`)
    return text
  }
  const hasHour = !!(person.timeGan || person.hourGan)
  const birth = readMoment({ hour: 12, minute: 0, ...person }, `${role}的出生时间`)
  const cast = castBazi(birth, readWhole(gender, `${role}的性别`, 1, 2), 1, !hasHour, now)
  const pillars = {
    year: pillar('year', '年柱'),
    month: pillar('month', '月柱'),
    day: pillar('day', '日柱'),
    hour: hasHour ? pillar(person.timeGan ? 'time' : 'hour', '时柱') : '',
  }
  return { name: String(person.name || role), cast: { ...cast, pillars } }
}
