import type { PublishPrefill } from '@/utils/cases/publish-prefill'
import type { CaseWords } from './case-record'

const categories: Record<string, string> = {
  bazi: 'bazi',
  qimen: 'yinqimen',
  'qimen-shanxiang': 'yinqimen',
  'qimen-chuantong': 'yangqimen',
  'taigong-qimen': 'yangqimen',
  'feigong-xiaoqimen': 'yangqimen',
  ziwei: 'ziwei',
  liuren: 'daliuren',
  jinkue: 'jinkouque',
  meihua: 'meihua',
  liuyao: 'liuyao',
  qiazhi: 'xiaoliuren',
  xiaoliuren: 'xiaoliuren',
}

export const caseCategoryOf = (tool: string): string =>
  (Object.hasOwn(categories, tool) && categories[tool]) || 'zhanbu'

export function buildSubmission(
  tool: string,
  chart: { typeName: string; dateStr: string },
  words: CaseWords,
): PublishPrefill {
  const lines = [
    chart.typeName && `【${chart.typeName}】${chart.dateStr}`,
    `事项：${words.matter}`,
    words.judgment && `断语：${words.judgment}`,
    words.feedback && `反馈：${words.feedback}`,
  ]
  return {
    title: words.matter.slice(0, 50),
    content: lines.filter(Boolean).join('\n'),
    category: caseCategoryOf(tool),
    mode: 'case',
    tool,
  }
}
