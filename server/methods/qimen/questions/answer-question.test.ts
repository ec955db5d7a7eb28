// @vitest-environment node
import { expect, test } from 'vitest'
import { questionKinds, type Answer, type QuestionKind } from '../../../../contracts/answer.ts'
import { momentAt, type Moment } from '../../../calendar/moment.ts'
import { castFlying } from '../flying-plate.ts'
import { castPlate } from '../rotating-plate.ts'
import { castTraditional } from '../traditional-plate.ts'
import { castYin, readJu, type MomentPlate } from '../yin-plate.ts'
import { answerQuestion, findAnswer } from './answer-question.ts'
import { readSigns } from './signs.ts'

type Plate = 'yin' | 'zhuanpan' | 'feipan'

const castAt = (plate: Plate, moment: Moment): MomentPlate =>
  plate === 'yin' ? castYin(moment) : castTraditional(moment, { plate, method: 'chaibu' })

function ask({ palaces, pillars, pillar }: MomentPlate, question: string, moment: Moment, isWoman = false) {
  const single = palaces.map((palace) => ({ ...palace, star: palace.star.slice(0, 1) }))
  return answerQuestion(single, { ...pillars, pillar }, { question, isWoman, moment })!.answer
}

/**
 * Dated questions whose outcome is known: ju, four pillars, kind, what came (+, 0 or −) and the stem or branch of the time.
 * The first 24 are flying boards of 奇门旨归 38, the last two rotating ones of 奇门遁甲元灵经.
 */
const printed = `
阴四 癸丑 壬戌 乙巳 甲申 比赛 +
阳三 乙卯 壬午 庚午 庚辰 比赛 +
阳二 乙亥 己丑 庚辰 辛巳 比赛 +
阳二 丙子 庚寅 丙午 丙申 比赛 +
阳八 丙子 庚寅 癸丑 乙卯 比赛 +
阳五 丙子 庚寅 甲寅 癸酉 比赛 +
阳八 甲申 戊辰 戊申 丙辰 运势 +
阳八 甲申 戊辰 戊申 乙卯 比赛 +
阳八 甲申 戊辰 丙午 壬辰 比赛 0
阴三 甲申 甲戌 甲戌 壬申 出行 -
阳七 乙酉 戊寅 庚午 乙酉 见人 -
阳七 乙酉 己卯 癸酉 戊午 工作 + 辛
阴三 丙戌 戊戌 丙午 甲午 工作 + 丁
阳七 丁亥 乙巳 甲戌 己巳 运势 0
阳五 丁亥 乙巳 乙未 辛巳 疾病 -
阴七 戊子 壬戌 辛亥 丁酉 考试 +
阴九 戊子 壬戌 乙卯 丙戌 考试 +
阳四 己丑 戊辰 壬子 乙巳 天气 +
阴六 庚寅 丁亥 丁酉 甲辰 运势 -
阳八 庚寅 戊子 己亥 戊辰 工作 + 庚
阴七 壬辰 戊申 壬辰 己酉 孕育 + 辛
阴一 壬辰 戊申 甲午 丁卯 行人 + 乙
阴九 乙酉 甲申 己卯 戊辰 消息 + 庚
阴三 庚辰 丙戌 己卯 丙寅 比赛 +
阳七 辛巳 壬辰 癸亥 癸亥 比赛 +
阴二 甲子 壬申 甲子 壬申 求财 + 酉`

test('of 26 printed cases 18 come out as they did and 4 stay open, and 5 of 7 times are right', () => {
  const found = { right: 0, open: 0, wrong: 0, inTime: 0 }
  const cases = printed.trim().split('\n')
  for (const [at, row] of cases.entries()) {
    const [name = '', year = '', month = '', day = '', hour = '', kind, came, when] = row.split(' ')
    const { isYang, ju } = readJu(`${name[0]!}遁${name[1]!}局`)!
    const { palaces } = (at < 24 ? castFlying : castPlate)({ isYang, ju, pillar: hour })
    const signs = readSigns(palaces, { year, month, day, hour, pillar: hour })!
    // The father who was ill was born in a year of 庚.
    const person = kind === '疾病' ? '庚' : '日'
    const { verdict, due } = findAnswer({
      signs,
      person,
      name: '你',
      kind: kind as QuestionKind,
      isWoman: false,
      isSecond: false,
    })
    const said = '-0+'[verdict + 1]
    found[said === came ? 'right' : said === '0' ? 'open' : 'wrong'] += 1
    if (when && verdict >= 0 && due!.signs.includes(when)) found.inTime += 1
  }
  expect(found).toEqual({ right: 18, open: 4, wrong: 4, inTime: 5 })
})

const at = (year: number, month: number, day: number, hour: number, minute = 0) => ({
  year,
  month,
  day,
  hour,
  minute,
})

// Worked out by hand from the boards.
test.each<[string, Plate, Moment, boolean, number, string, string[], string]>([
  [
    ...(['手机丢了能找回吗', 'yin', at(2027, 1, 5, 15, 20), false, -2, '乾六宫你 震三宫物'] as const),
    ['乾宫克震宫', '先往东找', '被人拿走'],
    '',
  ],
  [
    ...(['面试能过吗', 'yin', at(2026, 3, 18, 10, 30), false, 2, '乾六宫职 坎一宫你'] as const),
    ['在本位，有力', '要靠自己', '值符（上司）在巽宫'],
    '',
  ],
  [
    ...(['他会跟我复合吗', 'yin', at(2026, 8, 9, 14, 5), false, 2, '离九宫你 艮八宫他'] as const),
    ['离宫生艮宫', '艮宫有生门', '离宫是景门'],
    '',
  ],
  [
    ...(['妈妈的病什么时候好', 'feipan', at(2026, 5, 12, 10, 40), false, 0, '中五宫病 兑七宫人'] as const),
    ['天芮（病）在中宫', '辛（妈妈）在兑宫'],
    // 2026-05-12 is 丙戌: eight days on it is 甲午.
    '逢甲、乙日见轻，最近是5月20日。',
  ],
  [
    ...([
      '朋友欠我的钱能要回来吗',
      'zhuanpan',
      at(2026, 11, 3, 9, 15),
      false,
      2,
      '离九宫你 震三宫他',
    ] as const),
    ['震宫生离宫，对你有利', '没有三奇', '离宫是景门'],
    // 惊蛰 of the next year.
    '卯月，2027年3月6日起。',
  ],
  [
    ...(['这件事能不能办成', 'zhuanpan', at(2026, 9, 4, 10), false, 2, '震三宫你 艮八宫事'] as const),
    ['震宫克艮宫', '艮宫有生门', '不过震宫遇伤门'],
    '',
  ],
])('%s', (question, plate, moment, isWoman, grade, marks, reasons, time) => {
  const answer = ask(castAt(plate, moment), question, moment, isWoman)
  expect(answer).toMatchObject({ grade, time })
  expect(answer.marks.map((mark) => mark.at + mark.word).join(' ')).toBe(marks)
  expect(answer.reasons).toEqual(reasons.map((part) => expect.stringContaining(part) as string))
})

test('what should arrive today is told its hour', () => {
  // 奇门旨归 38: asked at 8 when a letter would come, and it came in the hour of 庚午.
  const moment = at(1945, 9, 7, 8)
  const board = castTraditional(moment, { plate: 'feipan', method: 'zhirun' })
  expect(ask(board, '快递今天几点到', moment)).toMatchObject({ grade: 2, time: '庚午时，9月7日11点到13点。' })
})

const questions: Record<QuestionKind, string> = {
  求财: '今年什么时候能赚到钱',
  生意: '这支股票能不能买',
  讨债: '押金能退吗',
  借钱: '信用卡能批吗',
  买卖: '二手车什么时候能卖',
  买房: '这套房子可以买吗',
  住宅: '搬家到新小区好不好',
  工作: '几时能升职',
  离职: '要不要辞职',
  考试: '女儿高考能上985吗',
  文书: '护照什么时候能办下来',
  感情: '他心里还有我吗',
  外遇: '老婆是不是外面有人',
  合作: '跟老王合伙可靠吗',
  失物: '手机丢了能找回吗',
  走失: '家里的猫跑丢了往哪找',
  行人: '老公几点到家',
  消息: '面试结果什么时候有消息',
  出行: '下周出差顺利吗',
  见人: '明天去见客户能见到吗',
  比赛: '今晚球赛主队能赢吗',
  官司: '他起诉我我会输吗',
  疾病: '我最近老失眠能好吗',
  孕育: '什么时候能怀孕',
  天气: '周末会下雨吗',
  家人: '妈妈这几天好吗',
  运势: '今年运势如何',
  其他: '这件事什么时候能成',
}

const good =
  /有利|合得来|有回报|拿得住|路子通|帮忙$|顺当|贵人|有人帮|人缘好|偏向你|有生机|见效|会退|孩子好|平顺/
const bad =
  /阻力大|不顺|帮不上|力量不足|落不到|回报少|合不到|虚惊|碰伤|受骗|牵扯|口舌|偏向对方|不看好|大意不得|正旺|要多留意/

/** What doesn't fit together in one answer. */
function faultsOf({ grade, verdict, reasons, time, marks }: Answer): string[] {
  const clashes = reasons.filter((reason) => {
    const text = reason.slice(0, -1)
    if (grade > 0) return bad.test(text) && !text.startsWith('不过')
    return grade < 0 && good.test(text)
  })
  const all = verdict + reasons.join('') + time
  return [
    ...clashes,
    ...(!reasons.length || reasons.length > 3 || new Set(reasons).size < reasons.length ? ['reasons'] : []),
    ...(grade < 0 && time ? ['a time after a no'] : []),
    ...(/undefined|null|NaN/.test(all) ? ['a hole'] : []),
    ...((all.match(/往[东南西北]+找/g) ?? []).length > 1 ? ['two directions'] : []),
    ...(marks.length && marks.every(({ at: place }) => place) ? [] : ['marks']),
  ]
}

test.each<Plate>(['yin', 'zhuanpan', 'feipan'])('no answer on a %s board contradicts itself', (plate) => {
  const faults: string[] = []
  const seen = new Map<QuestionKind, Set<number>>(questionKinds.map((kind) => [kind, new Set()]))
  for (let round = 0; round < 250; round += 1) {
    // A stride that meets all hours, days and terms of some seven years.
    const moment = momentAt(Date.UTC(1990, 0, 1) + round * 8_765 * 97_003)
    const board = castAt(plate, moment)
    for (const kind of questionKinds) {
      const answer = ask(board, questions[kind], moment, round % 2 > 0)
      if (answer.kind !== kind) faults.push(`${kind} is read as ${answer.kind}`)
      faults.push(...faultsOf(answer).map((fault) => `${kind} ${JSON.stringify(moment)}: ${fault}`))
      seen.get(kind)!.add(answer.grade)
    }
  }
  expect(faults.slice(0, 5)).toEqual([])
  for (const [kind, grades] of seen) expect([kind, grades.has(2), grades.has(-2)]).toEqual([kind, true, true])
})
