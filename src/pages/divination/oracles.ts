import type { JsonRecord } from '@contracts/read'
import { figure, members, words, type Of } from '@contracts/shape'
import { readXiaoliurenChart, readXiaoliurenPalaces, tuiyunReading } from '@contracts/yizhan'
import type { ReadingRow } from '@/components/chart/reading-rows.vue'

/** The six oracles of the page, and what each of them answers as it is shown and kept. */

export const oracleNames = {
  shenmiao: '神妙占',
  yudong: '玉洞金书',
  qiaolian: '诸葛神推',
  xuanguan: '玄关秘锁',
  xiaoliuren: '小六壬',
  tuiyun: '推运占',
}
export type OracleType = keyof typeof oracleNames

export const isOracle = (type: string): type is OracleType => Object.hasOwn(oracleNames, type)

export const caseKeyOf = <Type extends string>(type: Type) => `divinationCaseList_${type}` as const

/** `characters`: the two that led to the sign. */
const sign = members({ characters: words, number: figure, text: words })
const ofMatter = members({ dizhi: words, shixiang: words, guaCode: words, duanyu: words })
const qiaolian = members({ number: figure, text: words, modern: words, detail: words })

/** Results as they were stored: an older one may lack any of their fields. */
export const resultReaders = {
  shenmiao: sign,
  yudong: ofMatter,
  qiaolian,
  xuanguan: ofMatter,
  tuiyun: tuiyunReading,
  xiaoliuren: (value: unknown) => ({
    ...readXiaoliurenChart(value),
    gongweiData: readXiaoliurenPalaces((value as { gongweiData?: unknown } | null)?.gongweiData),
  }),
}
export type OracleResults = { [Type in OracleType]: Of<(typeof resultReaders)[Type]> }

/** "25岁 - 病符": 运气数 has no rule and mostly isn't there. */
const yearFortuneText = ({ age, yunqiNum, liunianName }: OracleResults['tuiyun']): string =>
  `${age}岁 - ${yunqiNum ? `运气数${yunqiNum}` : liunianName}`

/** The history keeps a result as one text. */
export const yearFortuneLine = ({ yunqiNum, yunqiGuaci, ...year }: OracleResults['tuiyun']): string =>
  `${yunqiNum ? `运气数${yunqiNum}：${yunqiGuaci} | ` : ''}流年${year.liunianName}：${year.liunianGuaci}`

export function readYearFortune(age: unknown, line: string): OracleResults['tuiyun'] {
  const told = /^(?:运气数(.*?)：(.*?) \| )?流年(.*?)：(.*)$/s.exec(line)
  const [, yunqiNum, yunqiGuaci, liunianName, liunianGuaci] = told ?? ['', '', line]
  return tuiyunReading({ age, yunqiNum, yunqiGuaci, liunianName, liunianGuaci })
}

/** What a result is called in the list of cases. */
const titles: { [Type in OracleType]: (result: OracleResults[Type]) => string } = {
  shenmiao: ({ number }) => `第${number}签`,
  yudong: ({ dizhi, shixiang }) => `${dizhi} - ${shixiang}`,
  qiaolian: ({ number }) => `第${number}签`,
  xuanguan: ({ dizhi, shixiang }) => `${dizhi} - ${shixiang}`,
  xiaoliuren: ({ gongwei }) => gongwei,
  tuiyun: yearFortuneText,
}
export const resultTitle = <Type extends OracleType>(type: Type, result: OracleResults[Type]): string =>
  titles[type](result)

/** A result as people read it. What it doesn't say is left out. */
export function resultRows(result: JsonRecord): ReadingRow[] {
  const told = (name: string, form = (text: string) => text) =>
    result[name] ? form(String(result[name])) : ''
  return [
    ['两字', told('characters')],
    ['地分', told('dizhi')],
    ['事项', told('shixiang')],
    ['卦式', told('guaCode', (code) => `【${code}】`)],
    ['卦辞断语', told('duanyu')],
    ['周岁', told('age', (age) => `${age}岁`)],
    ['农历', result.lunarMonth ? `${String(result.lunarMonth)}月${String(result.lunarDay)}日` : ''],
    ['运气数', [told('yunqiNum'), told('yunqiGuaci')].filter(Boolean).join('\n')],
    ['流年神煞', [told('liunianName'), told('liunianGuaci')].filter(Boolean).join('\n')],
    // A sign of the second kind begins with the book's name.
    [result.modern ? '原版' : '签文', told('text')],
    ['现代解读', told('modern')],
  ]
    .filter(([, value]) => value)
    .map(([label, value]) => ({ label: label!, value: value! }))
}
