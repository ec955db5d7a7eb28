import { isRecord } from '@contracts/read'
import type { ZiweiHepanPerson } from '@contracts/ziwei/hepan'
import { figure } from '@contracts/shape'
import { decodeQuery } from '@/host/pages'
import { clockText } from '@/utils/dates/dates'
import { readRecord } from '@/utils/json'
import { hourBranchOf } from '@/utils/methods/ziwei'
import { genderSign } from '@/utils/people/genders'

/** The chart that a page hands over, as far as it says what it should. */
export type FirstPerson = Omit<ZiweiHepanPerson, 'timeIndex'> & {
  timeIndex: number | null
  /** What he is to the user. */
  role?: string
}

export const nobody = (): FirstPerson => ({
  name: '',
  gender: '男',
  solarDate: '',
  timeIndex: null,
  configOptions: {},
})

/** Null when the address holds something else than a person. */
export function readFirstPerson(query: string | undefined): FirstPerson | null {
  const read = readRecord(decodeQuery(query) || '{}')
  if (!read) return null
  const { name, gender, role, solarDate, timeIndex, input, configOptions } = read
  const isHour = Number.isInteger(timeIndex) && Number(timeIndex) >= 0 && Number(timeIndex) <= 12
  return {
    name: typeof name === 'string' ? name : '',
    gender: genderSign(gender),
    ...(typeof role === 'string' && role ? { role } : {}),
    solarDate: typeof solarDate === 'string' ? solarDate : '',
    timeIndex: isHour ? Number(timeIndex) : null,
    ...(isRecord(input) ? { input } : {}),
    configOptions: isRecord(configOptions) ? configOptions : {},
  }
}

/** "1990-05-12 14:20", or "1990-05-12 未时" where only the double hour is known. */
export function birthTextOf({ solarDate, timeIndex, input }: FirstPerson): string {
  if (!solarDate) return '未获取到命盘，请返回重新排盘'
  if (timeIndex === null) return `${solarDate} 时辰未知`
  const { birthHour, birthMinute } = input ?? {}
  const hour = Number.isInteger(birthHour) ? Number(birthHour) : null
  if (hour !== null) return `${solarDate} ${clockText({ hour, minute: figure(birthMinute) })}`
  return `${solarDate} ${hourBranchOf(timeIndex)}时${timeIndex === 12 ? '（晚子）' : ''}`
}
