import { elements, mod } from '../../calendar/ganzhi.ts'
import { elementRelation } from '../../calendar/element-relation.ts'
import { dayNumber, type SolarDate } from '../../calendar/moment.ts'
import { sixQi, startingYear, termDay, type Qi, type WuyunYear } from './year.ts'

/** What part of its year a day belongs to: one of five movements and one of six qi, each with a host and a guest. */

/** Days after a term on which a step begins. */
type Beginning = [term: string, days: number]

const movementBeginnings: Beginning[] = [
  ['大寒', 0],
  ['春分', 13],
  ['芒种', 10],
  ['处暑', 7],
  ['立冬', 4],
]
const qiBeginnings: Beginning[] = ['大寒', '春分', '小满', '大暑', '秋分', '小雪'].map((term) => [term, 0])

/** The last step that has begun, from 0. */
function stepAt(beginnings: Beginning[], date: SolarDate): number {
  const year = startingYear(date)
  return beginnings.findLastIndex(([term, days]) => dayNumber(date) >= termDay(year, term) + days)
}

const tones = [...'角徵宫商羽']

/**
 * 太 and 少 take turns from the year's own tone outwards, within 角 to 羽. Guests begin with the year's movement and keep
 * the mark of their tone.
 */
export function movementsOf({ element, isStrong }: WuyunYear) {
  const own = elements.indexOf(element)
  const hosts = tones.map(
    (tone, at) => `${((at - own) % 2 === 0) === isStrong ? '太' : '少'}${tone}${elements[at]}`,
  )
  return { hosts, guests: hosts.map((_, at) => hosts[(own + at) % 5]!) }
}

const movementNames = '初运 二运 三运 四运 终运'.split(' ')

export function movementAt(year: WuyunYear, date: SolarDate) {
  const at = stepAt(movementBeginnings, date)
  const { hosts, guests } = movementsOf(year)
  return { name: movementNames[at]!, host: hosts[at]!, guest: guests[at]! }
}

export interface QiStep {
  name: string
  /** "大寒至春分" */
  span: string
  host: Qi
  guest: Qi
}

const qiNames = '初之气 二之气 三之气 四之气 五之气 终之气'.split(' ')
/** The hosts follow the seasons, so 少阳 comes before 太阴. */
const hostOrder = [0, 1, 3, 2, 4, 5]

/** 司天 is the guest of the third step, 在泉 that of the last. */
export const qiStepsOf = ({ celestialAt }: WuyunYear): QiStep[] =>
  qiNames.map((name, at) => ({
    name,
    span: `${qiBeginnings[at]![0]}至${qiBeginnings[(at + 1) % 6]![0]}`,
    host: sixQi[hostOrder[at]!]!,
    guest: sixQi[mod(celestialAt + at - 2, 6)]!,
  }))

export const qiStepAt = (date: SolarDate): number => stepAt(qiBeginnings, date)

export interface Meeting {
  relation: string
  isGood: boolean
  reason: string
  advice: string
}

const good = (reason: string, advice = '照常作息，适合把计划往前推。'): Meeting => ({
  relation: '相得',
  isGood: true,
  reason,
  advice,
})

/** 客主加临: how the guest of a step gets on with its host. */
export function meetingOf({ host, guest }: QiStep): Meeting {
  switch (elementRelation(guest.element, host.element)) {
    case 'same':
      if (guest === host) return good('两气相同，时令的特点更明显', '衣着和饮食跟着时令走。')
      // 君火 stands above 相火, though both are fire.
      return guest.nature === '君火'
        ? good('君火在相火之上，为顺', '暖得正好，早些起来活动。')
        : good('相火在君火之上，虽相得而逆', '天热得急，别贪凉。')
    case 'bears':
      return good('客生主，气候平和')
    case 'isBornBy':
      return good('主生客，气候平和', '天气帮忙，户外的事可以多安排。')
    case 'rules':
      return good('客胜主为从，变化来得快，去得也快', '留意天气预报，及时增减衣服。')
    case 'isRuledBy':
      return {
        relation: '不相得',
        isGood: false,
        reason: '主胜客为逆，天气容易反常',
        advice: '起居放慢一点，别硬撑。',
      }
  }
}
