import { asRecord, list } from '../read.ts'
import { asItStands, many, maybe, members, oneOf, words, type Of } from '../shape.ts'
import { ziweiPalace } from './chart.ts'

/** The life book on a page of its own: the compute type "ziwei-mingshu-view". */

const book = members({
  clientName: words,
  sex: words,
  birthDate: words,
  hourZhi: words,
  chapters: many(
    members({ title: words, blocks: many(members({ t: oneOf('sub', 'q', 'fold', 'p'), text: words })) }),
  ),
  palaces: many(ziweiPalace),
  // Only the AI page reads these, and takes them as they came.
  center: maybe(asItStands),
  horoscope: maybe(asItStands),
  calculationProfile: maybe(asItStands),
})
export type ZiweiDestinyBook = Of<typeof book>

export function readZiweiDestinyBook(answer: unknown): ZiweiDestinyBook {
  const raw = asRecord(answer)
  list(raw, 'palaces')
  list(raw, 'chapters')
  return book(raw)
}
