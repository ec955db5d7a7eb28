import type { QimenSchoolPreparation } from '../../contracts/qimen/schools.ts'
import { addMinutes, momentAt, readMoment, readSunAhead, twoDigits } from '../calendar/moment.ts'
import { termAt } from '../calendar/solar-terms.ts'
import { Refusal, badField, type Compute } from '../frame/call.ts'
import { juOf } from '../methods/qimen/ju.ts'

const digits = '一二三四五六七八九'

/** The ju that 鸣法 and 茅山 have at a moment, and what fixes it. */
export const compute: Compute = (input): QimenSchoolPreparation & { action: 'prepare' } => {
  if (input.action !== 'prepare') throw new Refusal('未知的门派查询')
  const { schoolType } = input
  if (schoolType !== 'mingfa' && schoolType !== 'maoshan') throw badField('门派')
  const moment = readMoment(input.dateParts, '起局时间')
  const standard = addMinutes(moment, -readSunAhead(input.sunAhead))
  const { isYang, ju, term, yuan, head } = juOf(moment, schoolType, standard)
  const isMingfa = schoolType === 'mingfa'
  const { year, month, day, hour, minute } = momentAt(termAt(standard).at)
  const termDate = `${year}年${month}月${day}日 ${twoDigits(hour)}:${twoDigits(minute)}`
  return {
    action: 'prepare',
    schoolType,
    qiJu: 'custom',
    customJu: `${isYang ? '阳' : '阴'}遁${digits[ju - 1]}局`,
    panType: isMingfa ? 'feipan' : 'zhuanpan',
    mingfaInfo: isMingfa ? { term, termDate, fuTouGanzhi: head, yuan } : null,
    maoshanInfo: isMingfa ? null : { term, yuan },
  }
}
