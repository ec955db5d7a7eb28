import type { JsonRecord } from '@contracts/read'
import type { QimenPanType, QimenSchoolType } from '@contracts/qimen/schools'

/** Of the yin-plate casts. */
export const qimenHistoryKey = 'qimenHistory'

/** Under which a cast goes over to its result page. */
export const qimenParamsKey = 'qimen_result_params'
export const traditionalParamsKey = 'qimen_chuantong_result_params'

/** Which boards a page shows. The yin plate has no settings: all are empty there. */
export interface QimenPlateSettings {
  panType: QimenPanType | ''
  schoolType: QimenSchoolType | ''
  jiGong: string
  anGan: string
  feiGongMode: string
}

export const yinPlate = (): QimenPlateSettings => ({
  panType: '',
  schoolType: '',
  jiGong: '',
  anGan: '',
  feiGongMode: '',
})

/** Of a traditional cast, or of its record. Old ones lack some. */
export function readPlateSettings(from: JsonRecord): QimenPlateSettings {
  const { schoolType: school, panType, jiGong, anGan, feiGongMode } = from
  const schoolType = school === 'mingfa' || school === 'maoshan' ? school : ''
  return {
    panType: panType === 'feipan' || schoolType === 'mingfa' ? 'feipan' : 'zhuanpan',
    schoolType,
    jiGong: String(jiGong || 'kun'),
    anGan: String(anGan || 'zhishi'),
    feiGongMode: String(feiGongMode || '阳顺阴逆'),
  }
}

const traditionalHistoryKeys = {
  '': 'qimenChuantongHistory',
  maoshan: 'maoshanQimenHistory',
  mingfa: 'mingfaQimenHistory',
} as const

/** Of the casts that are made like this one. */
export const qimenHistoryKeyOf = ({ panType, schoolType }: QimenPlateSettings) =>
  panType ? traditionalHistoryKeys[schoolType] : qimenHistoryKey

const numbers = [...'一二三四五六七八九']

/** The ju that can be chosen, by their dun. */
export const juNames: Readonly<Record<'阳遁' | '阴遁', readonly string[]>> = {
  阳遁: numbers.map((number) => `阳遁${number}局`),
  阴遁: numbers.map((number) => `阴遁${number}局`),
}

/** 命运层级 of 太公奇门. */
export const taigongLevels: Readonly<Record<string, string>> = {
  'month-day': '月命日运',
  'day-hour': '日命时运',
  'hour-ke': '时命刻运',
}
