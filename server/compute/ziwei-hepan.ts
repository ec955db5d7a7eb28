import { askedRelation, relationOf } from '../../contracts/relation.ts'
import { asRecord, isRecord, text, type JsonRecord } from '../../contracts/read.ts'
import type { ZiweiHepanResult } from '../../contracts/ziwei/hepan.ts'
import { lunarAge, lunarDateOf } from '../calendar/lunar-date.ts'
import { beijingNow } from '../calendar/moment.ts'
import type { Compute } from '../frame/call.ts'
import { castZiwei, type ZiweiCast } from '../methods/ziwei/cast.ts'
import { matchPair } from '../methods/ziwei/pair.ts'

/** Person A is a chart that was cast before; B is told by the clock, and counted by the rules of A's chart. */
export const compute: Compute = ({ a, b, ...asked }): ZiweiHepanResult => {
  const [one, other] = [asRecord(a, 'a'), asRecord(b, 'b')]
  const first = castZiwei({ ...birthOf(one), sex: one.gender, configOptions: one.configOptions })
  const second = castZiwei({
    birthDate: other.solarDate,
    birthHour: other.hour,
    birthMinute: other.minute,
    sex: other.gender,
    fixLeap: other.fixLeap,
    ...first.birth.config,
  })
  const now = beijingNow()
  const { year } = lunarDateOf(now)
  const sideOf = (person: JsonRecord, called: string, cast: ZiweiCast) => ({
    name: text(person, 'name', '') || called,
    cast,
    age: lunarAge(cast.lunar, year),
  })
  const relation = relationOf(askedRelation(asked), first.birth.clock, second.birth.clock, now)
  return matchPair(sideOf(one, '甲方', first), sideOf(other, '乙方', second), relation)
}

const birthOf = ({ input, solarDate, timeIndex }: JsonRecord): JsonRecord =>
  isRecord(input) && input.birthDate ? input : { birthDate: solarDate, timeIndex }
