import type { QuestionKind } from '../../contracts/answer.ts'

export type Chapter =
  | '天气'
  | '失物'
  | '行人'
  | '官非'
  | '孕育'
  | '疾病'
  | '考试'
  | '比赛'
  | '婚姻'
  | '合作'
  | '工作'
  | '财运'
  | '家宅'
  | '出行'
  | '见人'

/**
 * The chapter of the old books that speaks of what was asked. They have none for papers, messages or how a year will go:
 * there the rules for any matter hold.
 */
export const chapters: Partial<Record<QuestionKind, Chapter>> = {
  求财: '财运',
  生意: '财运',
  讨债: '财运',
  借钱: '财运',
  买卖: '合作',
  合作: '合作',
  买房: '家宅',
  住宅: '家宅',
  工作: '工作',
  离职: '工作',
  考试: '考试',
  感情: '婚姻',
  外遇: '婚姻',
  失物: '失物',
  走失: '失物',
  行人: '行人',
  出行: '出行',
  见人: '见人',
  比赛: '比赛',
  官司: '官非',
  疾病: '疾病',
  孕育: '孕育',
  天气: '天气',
}
