/**
 * The finger reckonings that several pages show: one rule each, so that a moment reads the same everywhere.
 * Hours are given as their branch.
 */
import { branches, growthStage, mod, stems } from './ganzhi.ts'
import type { LunarDate } from './lunar-date.ts'
import { twoDigits } from './moment.ts'
import { hourPillar } from './pillars.ts'

const place = (branch: string): number => branches.indexOf(branch)

/** 命宫: from 子 back to the lunar month, then from the hour, put there, on to 卯. */
export const lifePalace = (lunarMonth: number, hour: string): string =>
  branches[mod(4 - lunarMonth - place(hour), 12)]!

/** 天罡: where 辰 comes to stand when the month general is put on the hour. */
export const tiangang = (monthGeneral: string, hour: string): string =>
  branches[mod(place(hour) + 4 - place(monthGeneral), 12)]!

/** 禄旺: the growth stage of the day's stem at the hour. 临官 goes by its other name, which says what it is. */
export function luwang(dayStem: string, hour: string): string {
  const stage = growthStage(dayStem, hour)
  return stage === '临官' ? '建禄' : stage
}

const sixPalaces = ['大安', '留连', '速喜', '赤口', '小吉', '空亡']

/** 小六壬: counts the month from 大安, the day from the month's palace and the hour from the day's. */
export function smallSixRen({ month, day }: Pick<LunarDate, 'month' | 'day'>, hour: string) {
  const palace = (steps: number) => sixPalaces[steps % 6]!
  return {
    month: palace(month - 1),
    day: palace(month + day - 2),
    hour: palace(month + day - 2 + place(hour)),
  }
}

/** 太玄数: 甲己子午 nine, 乙庚丑未 eight, and so on down to 巳亥 four. */
const stemNumber = (stem: string): number => 9 - (stems.indexOf(stem) % 5)
const branchNumber = (branch: string): number => 9 - (place(branch) % 6)
export const pillarNumber = (pillar: string): number => stemNumber(pillar[0]!) + branchNumber(pillar[1]!)

/** The eight gates from a remainder of 0 on. Which of them suit a journey is old; the sentences are ours. */
const gates = [
  { isLucky: true, says: '开门当值，四路通畅。', advice: '宜出差赴任、拜见长辈上司，早动身早成事。' },
  { isLucky: true, says: '休门当值，行程从容。', advice: '宜探亲访友、赴约会客，不必赶路。' },
  { isLucky: true, says: '生门当值，外出有得。', advice: '宜谋财、看房、签约，同行之人能帮上忙。' },
  { isLucky: false, says: '伤门当值，防磕碰口角。', advice: '非去不可时放慢车速，贵重之物随身带好。' },
  { isLucky: false, says: '杜门当值，路多阻滞。', advice: '约会易改期，远行宜缓，只利独自办些私事。' },
  { isLucky: true, says: '景门当值，小有所成。', advice: '宜游览、赴考、递送文书，消息来得快。' },
  { isLucky: false, says: '死门当值，所求难应。', advice: '除吊唁扫墓外，能缓则缓，不宜夜行。' },
  { isLucky: false, says: '惊门当值，多虚惊误传。', advice: '动身前核对票证与时间，遇争执先退一步。' },
]

export interface HourForTravel {
  branch: string
  /** The double hour's own number. */
  value: number
  /** Day and hour together. */
  total: number
  isLucky: boolean
  verdict: string
}

/** On a day on which the almanac advises against journeys no hour sends anybody out. */
const whereShunned = '今天黄历不宜出行，非走不可才用这个时辰。'

/**
 * 出行诀 of a day: the 太玄数 of day and hour added up, and the gate that the sum leaves over eights. That it is counted
 * like this is our own choice.
 */
export const travelHours = (dayPillar: string, isShunned = false): HourForTravel[] =>
  branches.map((branch) => {
    const value = pillarNumber(hourPillar(dayPillar[0]!, branch))
    const total = pillarNumber(dayPillar) + value
    const { isLucky, says, advice } = gates[total % 8]!
    return { branch, value, total, isLucky, verdict: says + (isLucky && isShunned ? whereShunned : advice) }
  })

/** "23:00-01:00" for 子 */
export function hourRange(branch: string): string {
  const clock = (hour: number) => `${twoDigits(mod(hour, 24))}:00`
  return `${clock(place(branch) * 2 - 1)}-${clock(place(branch) * 2 + 1)}`
}

/** Among the hours of a day, whose first one begins the evening before: tonight's 子时 is that of tomorrow. */
export const rangeOnDay = (branch: string): string => (branch === '子' ? '前夜 ' : '') + hourRange(branch)
