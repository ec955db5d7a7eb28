import type { JsonRecord } from '../../contracts/read.ts'
import type { YapaiRoundResult } from '../../contracts/yapai.ts'
import { readWhole } from '../calendar/moment.ts'
import { actionIn, badField, Refusal, type Compute } from '../frame/call.ts'
import { filledIn } from '../frame/fields.ts'
import { drawRow, levelOf, resultOf } from '../methods/yapai/dominoes.ts'
import { readingOf } from '../methods/yapai/reading.ts'

const three = ['一', '二', '三']

/** By what is left of a number after division by 5. No book says which rest is which level: they follow its order. */
function byRest(digits: string): YapaiRoundResult {
  // The last digit decides, and the whole may be too long for a number.
  const rest = Number(digits.at(-1)) % 5
  return { kaishu: 0, ...levelOf(rest ? 6 - rest : 1), details: [] }
}

const actions: Record<string, (input: JsonRecord) => object> = {
  shuffle() {
    const { row, finds } = drawRow()
    const tiles = row.map((halves, at) => ({
      id: `${at}`,
      top: Number(halves[0]),
      bottom: Number(halves[1]),
    }))
    return { tiles, round: resultOf(finds), finds }
  },
  flex1: ({ n1, n2, n3 }) => ({
    results: [n1, n2, n3].map((given, at) =>
      byRest(String(readWhole(given, `第${three[at]}数`, 0, Number.MAX_SAFE_INTEGER))),
    ),
  }),
  flex2(input) {
    const digits = filledIn(input, 'longNum', '长数字串', 200)
    if (!/^\d+$/.test(digits)) throw badField('长数字串', '只能包含数字')
    const first = readWhole(input.s1, '第一分割位', 1, 200)
    const second = readWhole(input.s2, '第二分割位', 1, 200)
    const pieces = [digits.slice(0, first), digits.slice(first, second), digits.slice(second)]
    if (!pieces.every(Boolean)) throw new Refusal('按这两个分割位分不出三段数字，请调整分割位')
    return { results: pieces.map(byRest) }
  },
  hexagram({ codes }) {
    if (!Array.isArray(codes) || codes.length !== 3) throw badField('三次等级')
    const [first, second, third] = codes.map((code) => readWhole(code, '等级', 1, 5))
    return { hexagram: readingOf([first!, second!, third!]) }
  },
}

/** 牙牌. */
export const compute: Compute = (input) => actions[actionIn(input, actions, '起课方式')]!(input)
