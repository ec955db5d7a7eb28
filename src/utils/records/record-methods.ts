import type { HistoryType } from '@contracts/records/history-sync'

/**
 * To which method a record belongs, where its type is spelt otherwise or several types share a method. Phones and accounts
 * hold both spellings, so they stay. The first of a method is its usual record.
 */
const methods: Partial<Record<HistoryType, string>> = {
  mingpan: 'qimen',
  qimenChuantong: 'qimen-chuantong',
  mingfa: 'qimen-chuantong',
  maoshan: 'qimen-chuantong',
  taigong: 'taigong-qimen',
  feigong: 'feigong-xiaoqimen',
  minggong: 'qiazhi',
  xiaoliuren: 'qiazhi',
  tiangang: 'qiazhi',
  xunwu: 'qiazhi',
}

export const methodOfRecord = (type: string): string => methods[type as HistoryType] ?? type

/** Also the method's own name: most records are called by it. */
export const recordTypesOf = (method: string): string[] => [
  method,
  ...Object.keys(methods).filter((type) => methodOfRecord(type) === method),
]
