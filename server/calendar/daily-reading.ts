import type { CalendarAnswers } from '../../contracts/calendar.ts'
import { Refusal } from '../frame/call.ts'
import { images, nayinSenses, taboos } from './daily-reading-texts.ts'
import { nayin } from './ganzhi.ts'
import { isoDate, readSolarDate } from './moment.ts'
import { datePillars } from './pillars.ts'

/** 祛魅: the old lines for a day, and a sober explanation. */
export function dailyReading(input: Record<string, unknown>): CalendarAnswers['quji'] {
  const { contentVersion = 'quji-v1' } = input
  if (contentVersion !== 'quji-v1') throw new Refusal('内容版本（contentVersion）不受支持')
  const date = readSolarDate(input.date)
  const { day } = datePillars(date)
  const [stem, branch] = [taboos[day[0]!]!, taboos[day[1]!]!]
  return {
    version: 'quji-v1',
    date: isoDate(date),
    dayGanZhi: day,
    original: `${day}日，纳音${nayin(day)}。${stem.line}；${branch.line}。`,
    explanation: `「${nayin(day)}」：${nayinSenses[nayin(day)]}。${images[day]}\n「${stem.line.slice(0, 4)}」：${stem.today}\n「${branch.line.slice(0, 4)}」：${branch.today}`,
    book: '《彭祖百忌》与六十甲子纳音',
    introduction: [
      '祛魅：六十甲子日的旧说与今解',
      '古籍原文取自流传已久的《彭祖百忌》和六十甲子纳音，每日一条，六十日一轮。',
      '现代释文为本应用自撰，说明旧说的来由，供日常参考，不作吉凶判断。',
    ],
  }
}
