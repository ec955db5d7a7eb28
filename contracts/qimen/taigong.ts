import { UnreadableField, asRecord } from '../read.ts'
import { many, members, named, words, yes, type Of } from '../shape.ts'

/** 太公奇门: the compute type "taigong-view". */

const palace = members({
  id: words,
  /** Without 宫. */
  gongName: words,
  bashen: words,
  jiuxing: words,
  bamen: words,
  /** "吉", "凶" or "中". */
  bamenJixi: words,
  dizhi: words,
  isMing: yes,
  isYun: yes,
  isCenter: yes,
})
export type TaigongPalace = Of<typeof palace>

const view = members({
  yearGan: words,
  yearZhi: words,
  monthGan: words,
  monthZhi: words,
  dayGan: words,
  dayZhi: words,
  hourGan: words,
  hourZhi: words,
  keGan: words,
  keDizhi: words,
  mingGong: words,
  mingDizhi: words,
  mingWuxing: words,
  yunGong: words,
  yunDizhi: words,
  yunWuxing: words,
  wuxingRel: words,
  wuxingRelDesc: words,
  /** Nine, as the board shows them. */
  palaces: many(palace),
  shierGongList: many(members({ name: words, gong: words, dizhi: words })),
  /** From a branch to what stands beside the board there. */
  shierGongMap: named(words),
  duanyuList: many(members({ title: words, content: words })),
})
export type TaigongView = Of<typeof view>

export function readTaigongView(answer: unknown): TaigongView {
  const read = view(asRecord(answer))
  if (read.palaces.length !== 9) throw new UnreadableField('palaces')
  return read
}
