import type { JieyouZhugePan } from '../../../contracts/jieyou.ts'
import { Refusal } from '../../frame/call.ts'
import { castSign } from '../../methods/zhuge/cast.ts'
import { signAt } from '../../methods/zhuge/signs.ts'
import type { Asked, CastChart } from '../charts.ts'

export function cast({ question }: Asked): CastChart<JieyouZhugePan, null> {
  const sign = castSign(question)
  if (!sign) throw new Refusal('问题里没有汉字，数不出笔画')
  const { chars, strokes, number } = sign
  const strokeSum = strokes.reduce((sum, count) => sum + count, 0)
  const { text, modern, short } = signAt(number)
  return {
    // The board would write the divisor of another method behind the joined strokes.
    pan: { chars, strokesStr: '', strokeSum, signNumber: number, original: text, modern },
    display: null,
    // Its lot follows from the words of the question alone: the same at any minute, and no vote on how things go.
    said: { reason: short, line: short },
    facts: `${chars.length} 字共 ${strokeSum} 画，第 ${number} 签`,
  }
}
