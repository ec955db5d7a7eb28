import { branches, pillarPosition, stems, voidBranches } from '../../calendar/ganzhi.ts'
import type { FourPillars } from '../../calendar/pillars.ts'
import { relativeAmong, type Relative } from '../../classics/hexagram-layout.ts'
import { isDayTime, noblesOf, type NobleSettings } from '../../classics/nobles.ts'
import { lodgeOf, turnPlate, type TurnedPlate } from '../../classics/turned-plate.ts'
import { elementOf } from './signs.ts'
import { findTransmissions, type Transmissions, type WadingRule } from './transmissions.ts'

export interface LessonSettings extends NobleSettings {
  wading?: WadingRule
}

export interface LessonMoment {
  pillars: FourPillars
  /** Branch of the month's general. */
  general: string
  /** The pillar of the asker's birth year (年命), "" when it isn't known. */
  birth: string
}

/** A lesson with all that its readings ask about. Signs are heavenly branches unless they are called otherwise. */
export interface LiurenLesson extends LessonMoment, Transmissions {
  stem: string
  branch: string
  /** Where the stem lodges. */
  lodge: string
  plate: TurnedPlate
  uppers: readonly string[]
  /** 干上 and 支上, the uppers of the first lesson and the third. */
  onStem: string
  onBranch: string
  isByDay: boolean
  /** 昼贵 and 夜贵, as in "丑未". */
  nobles: string
  /** What a branch is to the day's stem. */
  relative(branch: string): Relative
  /** The two branches that the day's decade lacks. */
  voids: string
  isVoid(branch: string): boolean
  /** Void, or on a void seat: nothing comes of it. */
  isHollow(branch: string): boolean
  /** 遁干: the stem that the branch has in the day's decade, "" for a void one. */
  decadeStem(branch: string): string
  /** The first branch of the day's decade. */
  decadeHead: string
}

/** Above the day's stem and branch, and the three that are sent. */
export const sixPlaces = ({ onStem, onBranch, sent }: LiurenLesson): string[] => [onStem, onBranch, ...sent]

export function layLesson(moment: LessonMoment, { wading, ...nobles }: LessonSettings = {}): LiurenLesson {
  const { day, hour } = moment.pillars
  const [stem, branch] = [day[0]!, day[1]!]
  const plate = turnPlate({ general: moment.general, hour: hour[1]!, day, ...nobles })
  const uppers = plate.lessons.map(({ upper }) => upper)
  const voids = voidBranches(day)
  const isVoid = (sign: string) => voids.includes(sign)
  const head = (pillarPosition(day) - stems.indexOf(stem)) % 12
  return {
    ...moment,
    ...findTransmissions(day, plate, wading),
    stem,
    branch,
    lodge: lodgeOf(stem),
    plate,
    uppers,
    onStem: uppers[0]!,
    onBranch: uppers[2]!,
    isByDay: isDayTime(hour[1]!, nobles.dayNight),
    nobles: noblesOf(stem, nobles.school),
    relative: (sign) => relativeAmong(elementOf(stem), elementOf(sign)),
    voids,
    isVoid,
    isHollow: (sign) => isVoid(sign) || isVoid(plate.under(sign)),
    decadeStem: (sign) => stems[(branches.indexOf(sign) - head + 12) % 12] ?? '',
    decadeHead: branches[head]!,
  }
}
