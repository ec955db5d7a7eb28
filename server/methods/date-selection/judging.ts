import type { GodsOfDay } from '../../calendar/day-gods.ts'
import { greatMatters, humbleMatters, undertakings, virtues } from './undertakings.ts'

/**
 * Whether a day suits an undertaking, after 协纪辨方书. A bad god counts more or less by the month, and one of the six
 * virtues on the same day may mend it.
 */

/**
 * A: it never counts. B: with a virtue it doesn't count, else the day is neither good nor bad. C: with a virtue it
 * doesn't count, else it is bad. D: with a virtue neither, else bad. E: bad in any case.
 */
type Grade = 'A' | 'B' | 'C' | 'D' | 'E'

const kinds: Record<string, string> = { 孟: '寅申巳亥', 仲: '子午卯酉', 季: '辰戌丑未' }

/** "寅申A 季C" are the months of 寅 and 申 and the last ones of the seasons. */
const gradesIn = (text: string): Map<string, Grade> =>
  new Map(
    text.split(' ').flatMap((part) => {
      const grade = part.at(-1) as Grade
      return [...part.slice(0, -1)].flatMap((sign) =>
        [...(kinds[sign] ?? sign)].map((month) => [month, grade] as const),
      )
    }),
  )

const always = (grade: Grade) => gradesIn(`孟仲季${grade}`)

const grades: Record<string, Map<string, Grade>> = {
  平: gradesIn('亥A 巳B 申C 寅午卯酉D 子季E'),
  收: gradesIn('寅申A 巳亥辰未C 子午酉丑戌D 卯E'),
  满: gradesIn('巳亥D 寅申仲季C'),
  闭: gradesIn('仲季D 孟E'),
  劫煞: gradesIn('寅申A 季B 巳亥C 仲D'),
  灾煞: gradesIn('孟B 季C 仲E'),
  月煞: gradesIn('卯酉B 子午D 孟季E'),
  月刑: gradesIn('巳B 寅辰酉亥丑戌D 子午卯未申E'),
  月害: gradesIn('卯酉丑未巳亥申C 辰戌子午寅D'),
  月厌: gradesIn('寅申丑未C 辰戌巳亥D 仲E'),
  大时: gradesIn('孟辰戌A 丑未C 子午酉D 卯E'),
  天吏: gradesIn('孟C 季午卯酉D 子E'),
  小耗: gradesIn('孟季C 仲E'),
  厌对: always('C'),
  四耗: always('C'),
  九空: always('C'),
  五离: always('C'),
  死气: always('C'),
  建: always('C'),
  五墓: gradesIn('午子C 孟季卯酉E'),
  四穷: always('C'),
  八专: always('C'),
}

/** What mends a god where the six virtues aren't all of it, or not all of them can. */
const menders: Record<string, string[]> = {
  满: [...virtues, '月恩', '四相'],
  建: [...virtues, '月恩', '四相'],
  四耗: [...virtues, '三合'],
  五离: [...virtues, '三合', '六合'],
  五墓: ['月德'],
  四穷: ['天愿'],
  八专: ['天愿'],
}

/** Gods that no virtue mends for some undertakings. */
const relentless: Record<string, string[]> = {
  月厌: ['嫁娶', '订盟', '纳采', '出行', '移徙', '入宅', '赴任', '求医'],
  建: ['修造', '动土', '起基', '拆卸', '破土'],
  ...Object.fromEntries(
    ['劫煞', '灾煞', '月煞', '平', '收', '月刑', '月害', '天吏', '死气'].map((god) => [god, ['求医']]),
  ),
}

/** Days of a month, by its branch, on which nothing at all is done, whatever else stands on them. */
const barred = new Set(
  '寅甲戌 寅庚申 寅辛酉 卯己卯 辰戊辰 辰庚辰 巳戊辰 巳己巳 巳癸亥 未丁巳 申甲寅 申乙卯 申庚辰 酉己酉 戌甲戌 戌戊戌 亥丁巳 亥戊戌 亥己亥 丑丁未 丑癸亥'.split(
    ' ',
  ),
)
/** Days on which the virtues meet and nothing is barred. */
const open = new Set('卯甲戌 巳丙申 未甲子 申戊申 酉庚辰 戌辛卯 亥甲子 丑甲子'.split(' '))

/** These bar a day for everything where they are at their worst and no virtue stands beside them. */
const masters = ['平', '收', '闭', '劫煞', '灾煞', '月煞', '月刑', '月厌']

function isBarred({ month, pillar, names }: GodsOfDay): boolean {
  if (barred.has(month + pillar)) return true
  if (names.has('月厌') && kinds.仲!.includes(month)) return !names.has('天赦')
  if (virtues.some((virtue) => names.has(virtue))) return false
  return masters.some((god) => names.has(god) && grades[god]!.get(month) === 'E')
}

/** Whether the day is out of the question, also for what the book has no rule for. */
export function isForbidden(day: GodsOfDay, event: string): boolean {
  const { names } = day
  if (names.has('岁破') && greatMatters.includes(event)) return true
  if (['四离', '四绝', '晦日'].some((name) => names.has(name)) && !humbleMatters.includes(event)) return true
  return !open.has(day.month + day.pillar) && isBarred(day)
}

/** Whether a bad god still counts for an undertaking, after what else stands on the day. */
function counts(god: string, { month, names }: GodsOfDay, event: string): boolean {
  const grade = grades[god]?.get(month) ?? 'E'
  if (relentless[god]?.includes(event)) return true
  if (grade === 'A') return false
  if (grade === 'D' || grade === 'E') return true
  return !(menders[god] ?? virtues).some((mender) => names.has(mender))
}

/**
 * The gods that speak for the undertaking; none where the day isn't good for it. A day that is neither good nor bad
 * isn't one to choose.
 */
export function speakersFor(day: GodsOfDay, event: string): string[] {
  const { good, bad } = undertakings[event]!
  const isOpen = open.has(day.month + day.pillar)
  if (isForbidden(day, event)) return []
  if (!isOpen && bad.some((god) => day.names.has(god) && counts(god, day, event))) return []
  return good.filter((god) => day.names.has(god))
}
