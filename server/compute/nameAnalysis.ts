import type { NameAnalysisResult } from '../../contracts/naming/analysis.ts'
import { isRecord } from '../../contracts/read.ts'
import { readMoment, readStandardTime, readWhole } from '../calendar/moment.ts'
import { badField, type Compute } from '../frame/call.ts'
import { analyseName } from '../methods/naming/analysis.ts'
import { readName } from '../methods/naming/name.ts'
import { judgeBirth } from '../methods/naming/needs.ts'

/** 姓名分析: only the whole name comes, its surname is found here. */
export const compute: Compute = (input): NameAnalysisResult => {
  const { action, fullName, basic, birth, birthMonth, birthDay, currentAge, gender } = input
  if (action !== 'analyze') throw badField('请求')
  if (typeof fullName !== 'string' || !/^[\u4e00-\u9fa5]{2,6}$/.test(fullName))
    throw badField('姓名', '须为2至6个汉字')
  // Without the whole moment, noon in a year like most others says the sun's sign.
  const day = { year: 2000, month: birthMonth, day: birthDay, hour: 12 }
  return analyseName(readName(fullName), {
    judged: isRecord(basic) ? judgeBirth(basic, gender !== 'female') : null,
    birth: isRecord(birth) ? readStandardTime(birth, birth.sunAhead) : readMoment(day),
    currentAge: readWhole(currentAge ?? 0, '年龄', -100, 300),
  })
}
