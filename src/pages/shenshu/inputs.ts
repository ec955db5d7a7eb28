import type { MinuteDate } from '@contracts/calendar'
import { isRecord, type JsonRecord } from '@contracts/read'
import type { Missing } from '@/components/form/ask-for'

export const shenshuHistoryKey = 'shenshuHistory'

export const shenshuMethods = [
  { key: 'baoshu', label: '报数卦' },
  { key: 'tianshi', label: '天时卦' },
  { key: 'renshi', label: '人时卦' },
  { key: 'dishi', label: '地时卦' },
  { key: 'zhuzhai', label: '住宅卦' },
  { key: 'shijian', label: '时间卦' },
  { key: 'huanjing', label: '环境卦' },
] as const
export type ShenshuMethod = (typeof shenshuMethods)[number]['key']

/** Numbered from 1. */
export const directions = [
  ...['1-正北/子鼠', '2-北东/丑牛', '3-东北/寅虎', '4-正东/卯兔', '5-东南/辰龙', '6-南东/巳蛇'],
  ...['7-正南/午马', '8-南西/未羊', '9-西南/申猴', '10-正西/酉鸡', '11-西北/戌狗', '12-北西/亥猪'],
]

/** The places that a method asks for. */
export const placesOf: Partial<Record<ShenshuMethod, { name: Place; label: string; empty: string }[]>> = {
  dishi: [
    { name: 'fromDir', label: '来向', empty: '点击选择来向' },
    { name: 'sitDir', label: '坐向', empty: '点击选择坐向' },
  ],
  zhuzhai: [
    { name: 'menPos', label: '门位', empty: '点击选择门位' },
    { name: 'zhuPos', label: '主位', empty: '点击选择主位' },
    { name: 'zaoPos', label: '灶位', empty: '可选' },
  ],
}
export type Place = 'fromDir' | 'sitDir' | 'menPos' | 'zhuPos' | 'zaoPos'

/** A date as the method counts it. */
export interface LunarParams extends JsonRecord {
  yearZhi: string
  lunarMonth: number
  lunarDay: number
  /** 子 1 to 亥 12. */
  hour: number
}

/** What was typed and chosen for the methods; 0 and "" for none. */
export const noInputs = () => ({
  nums: ['', '', '', ''],
  observations: ['', '', ''],
  fromDir: 0,
  sitDir: 0,
  menPos: 0,
  zhuPos: 0,
  zaoPos: 0,
})
type ShenshuInputs = ReturnType<typeof noInputs>

const numbersIn = (cells: readonly string[], least: number): number[] =>
  cells
    .map((cell) => cell.normalize('NFKC').trim())
    .filter((cell) => /^\d+$/.test(cell))
    .map(Number)
    .filter((each) => each >= least && each <= 12)

/** What a method without a date sends, or what it lacks. */
export function paramsOf(
  method: Exclude<ShenshuMethod, 'tianshi' | 'renshi'>,
  inputs: ShenshuInputs,
  now: MinuteDate,
): JsonRecord | Missing {
  const { fromDir, sitDir, menPos, zhuPos, zaoPos } = inputs
  switch (method) {
    case 'baoshu': {
      const numbers = numbersIn(inputs.nums, 1)
      return numbers.length ? { numbers } : ['报入数字', '请至少报1个数(1-12)']
    }
    case 'huanjing': {
      const observations = numbersIn(inputs.observations, 0)
      return observations.length ? { observations } : ['物象数', '请输入至少一个物象数']
    }
    case 'dishi':
      return fromDir && sitDir ? { fromDir, sitDir } : [fromDir ? '坐向' : '来向', '请选择来向和坐向']
    case 'zhuzhai':
      return menPos ? { menPos, zhuPos, zaoPos } : ['门位', '请选择门位']
    case 'shijian':
      return { hour: now.hour, minute: now.minute }
  }
}

/** The inputs of an earlier cast, and nothing of what stood in the form. */
export function inputsOf(params: JsonRecord): ShenshuInputs {
  const inputs = noInputs()
  const cells = (value: unknown, count: number) =>
    Array.from({ length: count }, (_, at) => String((Array.isArray(value) ? value[at] : '') ?? ''))
  const place = (value: unknown) => (directions[Number(value) - 1] ? Number(value) : 0)
  return {
    nums: cells(params.numbers, inputs.nums.length),
    observations: cells(params.observations, inputs.observations.length),
    fromDir: place(params.fromDir),
    sitDir: place(params.sitDir),
    menPos: place(params.menPos),
    zhuPos: place(params.zhuPos),
    zaoPos: place(params.zaoPos),
  }
}

/** How a cast is told in the lists. */
export function describeParams(params: JsonRecord, date: string): string {
  if (Array.isArray(params.numbers)) return `报数: ${params.numbers.join('-')}`
  return params.yearZhi ? `${params.yearZhi}年 农${params.lunarMonth}月${params.lunarDay}日` : date
}

export const isLunarParams = (params: unknown): params is LunarParams =>
  isRecord(params) && Boolean(params.yearZhi && params.lunarMonth && params.lunarDay)
