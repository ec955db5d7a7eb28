import type { AstrologyCompareAnswer, AstrologyCompareRequest } from '../../../contracts/astrology.ts'
import { ageOn } from '../../calendar/lunar-date.ts'
import { beijingNow, readDateText } from '../../calendar/moment.ts'
import { Refusal } from '../../frame/call.ts'
import { isMinor } from '../judgement/judged.ts'
import { aspectsBetween, orbs } from './aspects.ts'
import { answerOf } from './cast.ts'
import { skyOver } from './figure.ts'
import { compareOverview, pairReading } from './readings/pair.ts'
import { settingOf } from './setting.ts'

/** Each person's own chart, and every two of them against each other. */
export function comparePeople({
  participants,
  relatives,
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
      age: ageOn(birth, now),
      isMinor: isMinor(birth, now),
    }
  })
  const areRelated = (first: number, second: number) =>
    relatives.some((pair) => pair.includes(first) && pair.includes(second))
  const pairs = people.flatMap((first, at) =>
    people.slice(at + 1).map((second, after) => ({
      first: at,
      second: at + 1 + after,
      told: {
        first,
        second,
        listener: {
          ages: [first.age, second.age],
          isNoCouple: first.isMinor || second.isMinor || areRelated(at, at + 1 + after),
        },
        aspects: aspectsBetween(first.figure, second.figure, orbs.people, aspectMode),
      },
    })),
  )
  return {
    participants: people.map(({ name, chart }) => ({ name, chart })),
    pairs: pairs.map(({ first, second, told }) => ({
      first,
      second,
      aspects: told.aspects,
      interpretation: pairReading(told),
    })),
    overview: compareOverview(pairs.map(({ told }) => told)),
  }
}
