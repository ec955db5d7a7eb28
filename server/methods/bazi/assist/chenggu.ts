import { branches, mod } from '../../../calendar/ganzhi.ts'
import {
  dayWeights,
  hourWeights,
  lightest,
  monthWeights,
  songs,
  yearWeights,
  type SongLevel,
} from '../bone-weights.ts'
import { say } from '../../../classics/listener.ts'
import type { ToldReadings } from '../assist.ts'
import { lifeListener, type BaziCast } from '../cast.ts'

const levelColors: Record<SongLevel, string> = {
  上上: 'var(--color-gold-bright)',
  上: 'var(--color-success)',
  中上: 'var(--color-teal)',
  中平: 'var(--color-info)',
  中下: 'var(--color-warning)',
}

const digits = [...'零一二三四五六七八九']

export function compute(cast: BaziCast): ToldReadings {
  const { pillars, lunar, isMale } = cast
  if (!pillars.hour) return {}
  const weight =
    yearWeights[mod(lunar.year - 4, 60)]! +
    monthWeights[lunar.month - 1]! +
    dayWeights[lunar.day - 1]! +
    hourWeights[branches.indexOf(pillars.hour[1]!)]!
  const [level, levelLabel, meaning] = songs[weight - lightest]!
  const rest = weight % 10
  return {
    chengguResult: {
      weight: weight / 10,
      totalDisplay: `${digits[Math.floor(weight / 10)]}两${rest ? `${digits[rest]}钱` : ''}`,
      level,
      levelLabel,
      levelColor: levelColors[level],
      gender: isMale ? '男' : '女',
      poem: '',
      meaning: say(lifeListener(cast), meaning),
    },
  }
}
