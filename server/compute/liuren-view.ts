import type { LiurenViewAnswer } from '../../contracts/liuren.ts'
import { isRecord, text } from '../../contracts/read.ts'
import { oneOf } from '../../contracts/shape.ts'
import { firstYear, lastYear, readMoment, readSunAhead } from '../calendar/moment.ts'
import { Refusal, type Compute } from '../frame/call.ts'
import { liurenView } from '../methods/liuren/view.ts'

/** Unknown words fall back on the last one, which is the default. */
const options = {
  guishenType: oneOf('day', 'night', 'maoyou'),
  huanJiangType: oneOf('jiaojie', 'zhongqi'),
  guirenQiufa: oneOf('jianniuyang', 'jiawugeng'),
  shehaiType: oneOf('shenqian', 'mengzhongji'),
}

/** 大六壬: the lesson of a moment, with its readings. 阴盘六壬 has the same plate: its own transmissions are unknown. */
export const compute: Compute = (input): LiurenViewAnswer => {
  if (!Array.isArray(input.date)) throw new Refusal('起课时间缺失或格式不正确')
  const [year, month, day, hour, minute = 0] = input.date as unknown[]
  const asked = isRecord(input.options) ? input.options : {}
  const birthYear = Number(input.birthYear)
  return liurenView({
    moment: readMoment({ year, month, day, hour, minute }, '起课时间'),
    sunAhead: readSunAhead(input.sunAhead),
    isMale: input.gender !== 'female',
    birthYear:
      Number.isInteger(birthYear) && birthYear >= firstYear && birthYear <= lastYear ? birthYear : undefined,
    matter: text(input, 'matter', ''),
    options: {
      guishenType: options.guishenType(asked.guishenType),
      huanJiangType: options.huanJiangType(asked.huanJiangType),
      guirenQiufa: options.guirenQiufa(asked.guirenQiufa),
      shehaiType: options.shehaiType(asked.shehaiType),
    },
  })
}
