import { isRecord, type JsonRecord } from '../../contracts/read.ts'
import type { Sparse } from '../../contracts/shape.ts'
import type { YizhanAnswers } from '../../contracts/yizhan.ts'
import { branchFrom } from '../calendar/ganzhi.ts'
import { lunarDateAt } from '../calendar/lunar-date.ts'
import { beijingNow, readMoment, readWhole } from '../calendar/moment.ts'
import { fourPillars } from '../calendar/pillars.ts'
import { actionIn, notOpenYet, type Compute } from '../frame/call.ts'
import { filledIn } from '../frame/fields.ts'
import { yearSpiritAt } from '../methods/bazi/year-spirits.ts'
import { readPalmMoment } from '../methods/qiazhi/moment.ts'
import { castSmallSixRen } from '../methods/qiazhi/small-six-ren.ts'
import { countShenmiao, shenmiaoSign } from '../methods/yizhan/shenmiao.ts'
import { countName, countQuestion } from '../methods/yizhan/zhuge.ts'
import { signAt, signCount } from '../methods/zhuge/signs.ts'

type Actions = { [Action in keyof YizhanAnswers]: (input: JsonRecord) => Sparse<YizhanAnswers[Action]> }

const refuse = (name: string) => () => {
  throw notOpenYet(name)
}

const readSignNumber = (value: unknown) => readWhole(value, '签号', 1, signCount)

const readStrokes = (value: unknown): Record<string, number> =>
  isRecord(value)
    ? Object.fromEntries(
        Object.entries(value).map(([char, count]) => [char, readWhole(count, `“${char}”的笔画数`, 1, 50)]),
      )
    : {}

/** Six quick oracles. Of two of them no rule is known, and what has none in the others stays empty. */
const actions: Actions = {
  shenmiaoInput: (input) => countShenmiao(filledIn(input, 'input', '所想的字', 2)),
  shenmiao: ({ num }) => shenmiaoSign(readSignNumber(num)),
  yudong: refuse('玉洞金书'),
  xuanguan: refuse('玄关秘锁'),
  qiaolianInput: (input) => countName(filledIn(input, 'text', '姓名', 10), readStrokes(input.strokes)),
  qiaolianQuestion: (input) => countQuestion(filledIn(input, 'question', '问话', 100)),
  qiaolian({ number: given }) {
    const number = readSignNumber(given)
    const { text, modern } = signAt(number)
    return { number, text, modern }
  },
  xiaoliuren(input) {
    const { lunar, hour } = readPalmMoment(input)
    const cast = castSmallSixRen(lunar, hour)
    return {
      paipan: {
        month: lunar.month,
        day: lunar.day,
        hour: cast.hourNumber,
        hourName: cast.hourName,
        gongwei: cast.body,
        duanyu: cast.verdict,
        tianGongName: cast.body,
        monthGong: cast.month,
        dayGong: cast.day,
        hourGong: cast.body,
        riJiaShiDuanyu: cast.course,
        liushenDuanyu: cast.spirit,
        liuqinDuanyu: cast.relatives,
      },
      gongwei: cast.palaces,
    }
  },
  tuiyun(input) {
    const age = readWhole(input.age, '周岁', 1, 150)
    const now = isRecord(input.date) ? readMoment(input.date) : beijingNow()
    const { month, day } = lunarDateAt(now)
    const yearBranch = fourPillars(now).year[1]!
    const { name, text, advice } = yearSpiritAt(branchFrom(yearBranch, -age), yearBranch)
    return { age, lunarMonth: month, lunarDay: day, liunianName: name, liunianGuaci: text + advice }
  },
}

export const compute: Compute = (input) => actions[actionIn(input, actions)](input)
