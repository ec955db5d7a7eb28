import { readAnswer } from './answer.ts'
import { UnreadableField, asRecord, integer, text, texts, type JsonRecord } from './read.ts'
import { figure, many, maybe, members, named, oneOf, words, yes, type Of } from './shape.ts'

/**
 * 梅花易数: the compute types "meihua-input", which turns a moment, numbers or a name into a hexagram with one moving
 * line, and "meihua-result", which sets it up and explains it.
 */

/** Trigrams count from 1 to 8 in the order 乾兑离震巽坎艮坤, lines from 1 at the bottom. */
export interface MeihuaCast {
  upperGua: number
  lowerGua: number
  dongYao: number
}

export type MeihuaInputRequest =
  | { action: 'time'; year: number; month: number; day: number; hour: number }
  | ({ action: 'manual' } & MeihuaCast)
  /** As typed: see `readTypedNumbers`. */
  | { action: 'number'; numbers: string }
  | { action: 'name'; name: string }

export interface MeihuaNameCast extends MeihuaCast {
  /** Of each character, as people write it today. */
  strokes: number[]
  total: number
  /** Characters without a stroke count. With one of them the cast itself is empty. */
  missing: string[]
}

/** Two or three numbers of up to three digits. A single one stands for its digits: 716 is 7, 1 and 6. */
export function readTypedNumbers(typed: string): number[] | null {
  const pieces = typed.split(/[\s,，.。、]+/).filter(Boolean)
  const numbers = pieces.length === 1 && /^\d{2,3}$/.test(pieces[0]!) ? [...pieces[0]!] : pieces
  const isWhole =
    numbers.length >= 2 && numbers.length <= 3 && numbers.every((piece) => /^\d{1,3}$/.test(piece))
  return isWhole ? numbers.map(Number) : null
}

/** Two to four of the characters that the stroke table has. */
export const isCastName = (name: string): boolean => /^[\u4e00-\u9fa5]{2,4}$/.test(name)

function within(raw: JsonRecord, name: keyof MeihuaCast, last: number): number {
  const value = integer(raw, name)
  if (value < 1 || value > last) throw new UnreadableField(name)
  return value
}

export function readMeihuaCast(answer: unknown): MeihuaCast {
  const raw = asRecord(answer)
  return {
    upperGua: within(raw, 'upperGua', 8),
    lowerGua: within(raw, 'lowerGua', 8),
    dongYao: within(raw, 'dongYao', 6),
  }
}

export function readMeihuaNameCast(answer: unknown): MeihuaNameCast {
  const raw = asRecord(answer)
  const missing = texts(raw, 'missing', [])
  const cast = missing.length ? { upperGua: 0, lowerGua: 0, dongYao: 0 } : readMeihuaCast(raw)
  return { ...cast, strokes: many(figure)(raw.strokes), total: integer(raw, 'total', 0), missing }
}

export interface MeihuaResultRequest extends MeihuaCast {
  /** Year, month from 1, day, hour and minute. */
  dateParts: number[]
  /** See `CastTime`. Older apps leave it out. */
  sunAhead?: number
  matter: string
}

const line = members({ type: oneOf('yang', 'yin'), dong: yes })
const hexagram = members({
  /** "泽火革" */
  fullName: words,
  /** "坎宫" */
  palace: words,
  yao1: line,
  yao2: line,
  yao3: line,
  yao4: line,
  yao5: line,
  yao6: line,
})
export type MeihuaHexagram = Of<typeof hexagram>

const labelled = members({ label: words, text: words })

const interpretation = members({
  hexName: words,
  /** The verse of 一撮金, "" while there is no copy that could be trusted. */
  yicuojin: words,
  yijing: maybe(
    members({
      fullName: words,
      shortName: words,
      guaText: words,
      modernStructureLine: words,
      structureLine: words,
      groupedMeanings: many(members({ key: words, items: many(labelled) })),
    }),
  ),
  movingLines: many(members({ index: figure, label: words, text: words })),
})
export type MeihuaInterpretation = Of<typeof interpretation>

export type MeihuaHexagramKey = 'ben' | 'hu' | 'bian' | 'cuo' | 'zong'

const pillars = members({ year: words, month: words, day: words, hour: words })

const answer = members({
  answer: readAnswer,
  /** Has date and time: the table at the head of the page reads the moment from it. */
  dateDisplay: words,
  /** "冬月廿三" */
  lunarDate: words,
  jieqiDisplay: words,
  yearGZ: words,
  monthGZ: words,
  dayGZ: words,
  hourGZ: words,
  /** The void branches of each pillar. */
  kongwang: pillars,
  /** No rule is known for 轨. */
  cegui: members({ ce: words, gui: words }),
  shensha: words,
  benGua: hexagram,
  huGua: hexagram,
  bianGua: hexagram,
  cuoGua: hexagram,
  zongGua: hexagram,
  guaciText: words,
  yaociList: many(words),
  /** 体 is the trigram without the moving line, 用 the other. */
  tiYongJiedu: maybe(members({ relation: words, parts: many(labelled) })),
  cankaoJiedu: maybe(
    members({
      scoreLabel: oneOf('顺', '偏顺', '难', '偏难', '平'),
      sections: many(members({ key: words, title: words, text: words })),
    }),
  ),
  /** 体卦 or 用卦 */
  upperTiYongLabel: words,
  lowerTiYongLabel: words,
  interpretations: named(interpretation),
  /** The branch of the hour, with which 金口诀 goes on. */
  jinkueDifen: words,
  primaryYicuojinDuanyu: words,
})
export type MeihuaResultAnswer = Of<typeof answer>

export const emptyMeihuaAnswer = (): MeihuaResultAnswer => answer({})

export function readMeihuaResult(raw: unknown): MeihuaResultAnswer {
  const read = answer(asRecord(raw))
  text(asRecord(asRecord(raw).benGua, 'benGua'), 'fullName')
  return read
}
