import type { AstrologyCompareAnswer, AstrologyCompareRequest } from '../../../contracts/astrology.ts'
import { pairsOf, relationOf } from '../../../contracts/relation.ts'
import { ageOn } from '../../calendar/lunar-date.ts'
import { beijingNow, readDateText } from '../../calendar/moment.ts'
import { Refusal } from '../../frame/call.ts'
import { aspectsBetween, orbs } from './aspects.ts'
import { answerOf } from './cast.ts'
import { skyOver } from './figure.ts'
import { compareOverview, pairReading } from './readings/pair.ts'
import { settingOf } from './setting.ts'

/** Each person's own chart, and every two of them against each other. */
export function comparePeople({
  participants,
  relations,
  aspectMode,
}: AstrologyCompareRequest): AstrologyCompareAnswer {
  if (participants.length < 2 || participants.length > 8) throw new Refusal('请先选择或填写2–8位成员。')
  const now = beijingNow()
  const people = participants.map(({ name, input }) => {
    const figure = skyOver(settingOf(input))
    const birth = readDateText(input.date, '出生日期')
    return {
      name,
      figure,
      chart: answerOf(figure, 'natal', aspectMode),
      birth,
    }
  })
  const pairs = pairsOf(people).map(([at, otherAt], place) => {
    const [first, second] = [people[at]!, people[otherAt]!]
    const relation = relationOf(relations[place] ?? null, first.birth, second.birth, now)
    const ages = [first.birth, second.birth].map((birth) => ageOn(birth, now))
    return {
      first: at,
      second: otherAt,
      relation,
      told: {
        first,
        second,
        listener: { ages, relation },
        aspects: aspectsBetween(first.figure, second.figure, orbs.people, aspectMode),
      },
    }
  })
  return {
    participants: people.map(({ name, chart }) => ({ name, chart })),
    pairs: pairs.map(({ first, second, relation, told }) => ({
      first,
      second,
      relation,
      aspects: told.aspects,
      interpretation: pairReading(told),
    })),
    overview: compareOverview(pairs.map(({ told }) => told)),
  }
}
