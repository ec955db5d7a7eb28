import type { Answer } from '../../../contracts/answer.ts'
import { dayPosition } from '../../calendar/pillars.ts'
import { branches, hourBranch, pillarAt } from '../../calendar/ganzhi.ts'
import { addDays, nearDateText, type Moment } from '../../calendar/moment.ts'
import { trigrams } from '../../classics/zhouyi.ts'
import type { When } from '../../questions/when.ts'
import { halvesOf, type Judgement, type Witness } from './body-and-use.ts'
import { signsOf } from './trigram-signs.ts'

/** 应期: when a cast comes true. */

const speeds: Record<Witness['role'], string> = {
  用卦: '应得快',
  体互: '中途渐应',
  用互: '中途渐应',
  变卦: '应得晚',
}

/** The next day of a trigram after the one of the cast, which begins at 23:00. */
function nextDayOf(trigram: string, moment: Moment, earliest = 1): When {
  const today = addDays(moment, moment.hour === 23 ? 1 : 0)
  for (let days = earliest; ; days++) {
    const date = addDays(today, days)
    const pillar = pillarAt(dayPosition(date))
    if (signsOf(trigram).days.includes(pillar[1]!))
      return { text: `${nearDateText(date, moment)}（${pillar}日）`, days }
  }
}

/** Who hears that it takes its time doesn't expect it tomorrow. */
const slowDays = 3

/** "看寅、卯日，最近是1月12日（甲寅日）"; undefined when nothing in the cast helps. */
export function nextGoodDay({ witnesses }: Judgement, moment: Moment, isSlow: boolean): When | undefined {
  const helper = ['用生体', '比和'].flatMap((relation) =>
    witnesses.filter((witness) => witness.relation === relation),
  )[0]
  if (!helper) return undefined
  const signs = [...signsOf(helper.trigram).days].join('、')
  const { text, days } = nextDayOf(helper.trigram, moment, isSlow ? slowDays : 1)
  return { text: `看${signs}日，最近是${text}`, days }
}

const numberOf = (trigram: string) => trigrams.findIndex(({ name }) => name === trigram) + 1

/** `answer` has named the good day already, or has said that nothing comes of it. */
export function timingOf(
  { witnesses }: Judgement,
  lines: readonly number[],
  moment: Moment,
  answer: Answer | null,
): string {
  const told = ({ role, trigram }: Witness) =>
    `在${role}，${speeds[role]}，看${[...signsOf(trigram).days].join('、')}日，最近是${nextDayOf(trigram, moment).text}。`
  const first = (relation: string) => witnesses.find((witness) => witness.relation === relation)
  const bearer = first('用生体')
  const equal = first('比和')
  const ruler = first('用克体')
  const isHopeless = !!answer && answer.grade < 0
  const good =
    isHopeless || answer?.time
      ? ''
      : bearer
        ? `好消息：生体的${bearer.trigram}${told(bearer)}`
        : equal
          ? `好消息：与体比和的${equal.trigram}${told(equal)}`
          : '卦中没有生体、比和的卦，好消息来得慢。'
  const bad = ruler ? `要留意：克体的${ruler.trigram}${told(ruler)}` : ''

  if (isHopeless) return bad
  const { above, below } = halvesOf(lines)
  const hour = hourBranch(moment.hour)
  const numbers = [numberOf(above), numberOf(below), branches.indexOf(hour) + 1]
  const sum = numbers.reduce((all, number) => all + number, 0)
  const count = `按数推：上卦${numbers[0]}、下卦${numbers[1]}加${hour}时${numbers[2]}，共${sum}日；走动时问的取半，坐着问的加倍。大事以月计。`
  return [good, bad, count].filter(Boolean).join('\n')
}
