import {
  vipReportSections,
  type VipReportBlock,
  type VipReportBoard,
  type VipReportCard,
  type VipReportSectionId,
} from '../../contracts/life-report.ts'
import type { Statement } from '../methods/judgement/themes.ts'
import { mainStarsOf, palaceAt } from '../methods/ziwei/ring.ts'
import { brightName, palaceTitle, sidesOf } from '../methods/ziwei/telling.ts'
import { listenerOf, type Person } from './person.ts'

/** The pieces that all themes are written with. A card says one plain thing, and below it what in the birth says so. */

type Maybe<Piece> = Piece | false | undefined

/** No board at all when none of its cards has anything to say. */
export function section(id: VipReportSectionId, ...cards: Maybe<VipReportCard>[]): VipReportBoard[] {
  const filled = cards.filter((card) => card !== false && card !== undefined)
  const head = { id, sectionId: id, sectionTitle: vipReportSections[id] }
  return filled.some(({ detail }) => !detail) ? [{ ...head, readingMode: 'original', cards: filled }] : []
}

export const paragraph = (text: string): VipReportBlock => ({ type: 'text', segs: [{ t: text }] })

/**
 * 病, 死, 墓 and 绝 are stages of an element's year, and 空亡 an empty place: nobody's fate. Who doesn't know that would
 * take fright.
 */
const plainStages = (line: string) => line.replace(/为[病死墓绝]$/, '处弱地').replace('空亡', '空')

const reason = (basis: string[]): VipReportBlock => ({
  type: 'text',
  why: true,
  segs: [{ t: `${basis.map(plainStages).join('；')}。` }],
})

/** `more` stands between what is said and what it rests on. */
export const card = (
  title: string,
  text: string,
  basis: string[],
  ...more: VipReportBlock[]
): VipReportCard => ({ title, blocks: [paragraph(text), ...more, reason(basis)] })

export const detail = (title: string, ...blocks: VipReportBlock[]): VipReportCard => ({
  title,
  blocks,
  detail: true,
})

type Theme = Statement['theme']

/**
 * Cards from what the judgement says of a field of life. What no card took is listed by `rest`, so that nobody finds
 * less here than there.
 */
export function statementCards(person: Person, theme: Theme, without: string[] = []) {
  const open = new Set(
    person.statements.filter((statement) => statement.theme === theme && !without.includes(statement.title)),
  )
  return {
    /** The first one below that heading. */
    take(subCategory: string, title: string): VipReportCard | undefined {
      const found = [...open].find((statement) => statement.subCategory === subCategory)
      if (!found) return undefined
      open.delete(found)
      return card(title, found.text, found.basis)
    },
    rest(title: string): VipReportCard | undefined {
      if (!open.size) return undefined
      const items = [...open].map(({ text, basis }) => [
        { t: text },
        { br: true },
        { t: basis.map(plainStages).join('；'), em: true },
      ])
      return detail(title, { type: 'list', items })
    },
  }
}

/** What the main stars of a Ziwei palace say, the good side first, or that side alone. */
export function palaceCard(
  person: Person,
  title: string,
  palace: string,
  { onlyGood = false } = {},
): VipReportCard | undefined {
  const { stars: board } = person
  if (!board) return undefined
  const index = palaceAt(board.soul, palace)
  const { stars, isBorrowed } = mainStarsOf(board, index)
  const heard = { ...board, listener: listenerOf(person) }
  const sides = stars.flatMap((star) => sidesOf(heard, index, star) ?? [])
  const reasons = new Set(sides.flatMap((side) => side.reasons))
  const shown = (isGood: boolean) =>
    sides
      .filter((side) => side.isWeak !== isGood || side.reasons.length)
      .map((side) => (side.isWeak === isGood ? side.other : side.first))
  const [good, heed] = [shown(true), onlyGood ? [] : shown(false)]
  if (!good.length && onlyGood) return undefined
  // Stars that stand weakly show their good side too, on good days. What somebody is fit for is so on all of them.
  const best = (good.length ? good : sides.map(({ other }) => other)).join('；')
  const when = good.length || best.startsWith('适合') ? '' : '顺的时候，'
  const names = stars.map(brightName).join('、')
  const where = palaceTitle(board, index)
  return card(title, `${when}${best}。` + (heed.length ? `要多花心思的是：${heed.join('；')}。` : ''), [
    isBorrowed ? `紫微命盘的${where}没有主星，看对宫的${names}` : `紫微命盘的${where}有${names}`,
    ...(heed.length ? reasons : []),
  ])
}
