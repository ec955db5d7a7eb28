import { jinkuePositions } from '../../../contracts/jinkue.ts'
import { isRecord } from '../../../contracts/read.ts'
import { branches, pillarPosition, pillars60, stems, voidBranches } from '../../calendar/ganzhi.ts'
import { readMoment } from '../../calendar/moment.ts'
import { monthGeneralNames } from '../../calendar/month-general.ts'
import { generals } from '../../classics/nobles.ts'
import { badField } from '../../frame/call.ts'
import { placeKeys, type Lesson, type Place, type PlaceKey } from './lesson.ts'
import { spirits } from './spirits.ts'
import { fullNames } from './ties.ts'

type Input = Record<string, unknown>

const oneOf = (value: unknown, known: readonly string[]): string =>
  typeof value === 'string' && known.includes(value) ? value : ''

function readPlace(key: PlaceKey, { gan, zhi }: Input): Place {
  const stem = key === '方' ? '' : oneOf(gan, stems)
  const branch = key === '干' ? '' : oneOf(zhi, branches)
  if ((!stem && key !== '方') || (!branch && key !== '干')) throw badField(fullNames[key])
  // 甲丑 and its like never come round: whoever waits for such a day waits for ever.
  if (stem && branch && pillarPosition(stem + branch) < 0) throw badField(fullNames[key])
  const name =
    key === '神'
      ? generals.find((general) => general.branch === branch)!.name
      : key === '将'
        ? monthGeneralNames[branches.indexOf(branch)]!
        : ''
  return { stem, branch, name }
}

/** The day follows from its stem and the void branches of its decade. */
function readDay({ dayGan, rikong }: Input): string {
  const day = pillars60.find((pillar) => pillar[0] === dayGan && voidBranches(pillar) === rikong)
  if (!day) throw badField('日干与日空')
  return day
}

/** The four positions that the page shows and sends back. */
export function readShownPositions(input: Input) {
  const positions = jinkuePositions.map((name, at) => {
    const position = input[name]
    if (!isRecord(position)) throw badField(fullNames[placeKeys[at]!])
    return position
  })
  const each = <T>(read: (key: PlaceKey, position: Input) => T) =>
    Object.fromEntries(placeKeys.map((key, at) => [key, read(key, positions[at]!)])) as Record<PlaceKey, T>
  return {
    places: each(readPlace),
    outer: each((_key, { wuxingStatusOuter }) => oneOf(wuxingStatusOuter, [...'旺相休囚死'])),
    spirits: each((_key, { shensha }) =>
      Array.isArray(shensha) ? shensha.filter((name) => Object.hasOwn(spirits, String(name))) : [],
    ),
    hollow: placeKeys.filter((_key, at) => positions[at]!.isKong === true),
  }
}

/** The same with its day, for a reading. */
export const readShownLesson = (input: Input): Lesson => ({
  day: readDay(input),
  // Older apps don't tell.
  at: isRecord(input.moment) ? readMoment(input.moment, '起课时间') : undefined,
  ...readShownPositions(input),
})
