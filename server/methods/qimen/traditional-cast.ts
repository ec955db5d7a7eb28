import { text } from '../../../contracts/read.ts'
import { addMinutes, readMoment, readSunAhead } from '../../calendar/moment.ts'
import { badField } from '../../frame/call.ts'
import type { JuMethod } from './ju.ts'
import { castTraditional, type TraditionalPlate, type TraditionalSettings } from './traditional-plate.ts'
import { readJu } from './yin-plate.ts'

/** A chosen ju that is missing counts as 置闰: it was chosen for another moment. */
const methods: Record<string, JuMethod> = { zhirun: 'zhirun', chaibu: 'chaibu', custom: 'zhirun' }

/** Reads a request of 转盘 or 飞盘 and casts it. What isn't said has its usual setting. */
export function castAsked(
  input: Record<string, unknown>,
  plate: TraditionalSettings['plate'],
): TraditionalPlate {
  const choice = <Value>(name: string, label: string, values: Record<string, Value>): Value => {
    const value = text(input, name, '') || Object.keys(values)[0]!
    if (!Object.hasOwn(values, value)) throw badField(label)
    return values[value]!
  }
  const customJu = text(input, 'customJu', '')
  if (customJu && !readJu(customJu)) throw badField('局数')
  const moment = readMoment(input, '起局时间')
  return castTraditional(moment, {
    standard: addMinutes(moment, -readSunAhead(input.sunAhead)),
    plate,
    customJu,
    isKe: input.panMode === '刻盘',
    method: choice('qiJu', '起局方式', methods),
    lodging: choice('jiGong', '寄宫方式', { kun: 'kun', yangGenYinKun: 'yangGenYinKun' } as const),
    hiddenFrom: choice('anGan', '暗干起法', { zhishi: 'zhishi', dipan: 'dipan' } as const),
    godsUpwards: choice('feiGongMode', '飞宫方式', { 阳顺阴逆: false, 阴阳皆顺: true }),
  })
}
