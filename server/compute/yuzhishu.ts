import type { JsonRecord } from '../../contracts/read.ts'
import type { YuzhishuReading, YuzhishuTossAnswer } from '../../contracts/yuzhishu.ts'
import { readWhole } from '../calendar/moment.ts'
import { actionIn, type Compute } from '../frame/call.ts'
import { filledIn } from '../frame/fields.ts'
import { readCast, tossCoins } from '../methods/yuzhishu/cast.ts'

const actions: Record<string, (input: JsonRecord) => YuzhishuTossAnswer | YuzhishuReading> = {
  toss: (input) => tossCoins(readWhole(input.round, '轮次', 1, 3), filledIn(input, 'seed', '起卦编号', 100)),
  read: (input) =>
    readCast({
      first: readWhole(input.first, '第一卦', 1, 8),
      second: readWhole(input.second, '第二卦', 1, 8),
      line: readWhole(input.line, '爻次', 1, 6),
    }),
}

/** 预知术. */
export const compute: Compute = (input) => actions[actionIn(input, actions, '起卦方式')]!(input)
