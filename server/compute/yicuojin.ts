import type { JsonRecord } from '../../contracts/read.ts'
import type { YicuojinAnswers } from '../../contracts/yicuojin.ts'
import { readWhole } from '../calendar/moment.ts'
import { actionIn, type Compute } from '../frame/call.ts'
import { filledIn } from '../frame/fields.ts'
import { chartOf, countCharacters } from '../methods/yicuojin/cast.ts'
import { countShenmiao } from '../methods/yizhan/shenmiao.ts'

type Actions = { [Action in keyof YicuojinAnswers]: (input: JsonRecord) => YicuojinAnswers[Action] }

const actions: Actions = {
  input: (input) =>
    countCharacters({
      charA: filledIn(input, 'charA', '首字', 1),
      charB: filledIn(input, 'charB', '次字', 1),
      charC: filledIn(input, 'charC', '动爻字', 1),
    }),
  chart: (input) =>
    chartOf({
      inner: readWhole(input.inner, '内卦数', 1, 8),
      outer: readWhole(input.outer, '外卦数', 1, 8),
      moving: readWhole(input.moving, '动爻数', 1, 6),
    }),
  shenmiaoInput: (input) => countShenmiao(filledIn(input, 'input', '所想的字', 2)),
}

/** 一撮金, and the count of 神妙占, whose signs "yizhan" has. */
export const compute: Compute = (input) => actions[actionIn(input, actions)](input)
