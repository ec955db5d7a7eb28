import type { QuestionKind } from '../../../../contracts/answer.ts'
import { elementRelation, type ElementRelation } from '../../../calendar/element-relation.ts'
import { palaceOf } from '../palaces.ts'
import { dueOf } from './due.ts'
import { heartRoles, pronounOf, type Finding, type Inquiry } from './inquiry.ts'
import { emptyIn, fact, helpIn, searchFact, standingOf, toneInVoid, type Fact, type Tone } from './reasons.ts'
import { placeName, type Role, type Signs } from './signs.ts'

/**
 * Questions that two palaces answer, by how their elements treat each other. After 奇门遁甲秘笈大全 7 to 13, 奇门遁甲元灵经 8
 * to 24 and 奇门法窍 4.
 */

interface Side {
  role: Role
  who: string
  /** The word in the palace's head. */
  mark: string
}

interface Pair {
  mine: Side
  its: Side
  tones: Record<ElementRelation, Tone>
}

/**
 * A side is its sign, what it stands for and its mark. Then what follows when its palace feeds mine, is alike, is fed by
 * mine, is ruled by mine, rules mine.
 */
const rows = `
求财 日/你/你 生/财/财 ++0+-
生意 戊/本钱/本 生/利润/利 +++0-
讨债 符/你/你 使/对方/他 +0-+-
借钱 使/你/你 符/出借方/贷 +0-+-
买卖 日/你/你 时/对方/他 +++--
买房 符/你/你 生/房子/房 ++-0-
住宅 日/你/你 时/房子/房 +++0-
离职 日/你/你 开/单位/职 +000-
考试 日/考生/考生 辅/考官/考官 ++00-
文书 使/经办人/办 丁/文书/文 +++00
感情 乙/你/你 庚/对方/他 +++--
合作 日/你/你 时/对方/他 ++00-
失物 日/你/你 时/失物/物 ++00-
出行 日/你/你 时/去处/去 ++0+-
见人 日/你/你 时/对方/他 ++-0-
比赛 符/你问的一方/问 使/对手/他 +0-+-
其他 日/你/你 时/这件事/事 ++00-`

const relations = ['isBornBy', 'same', 'bears', 'rules', 'isRuledBy'] as const
const toneOfMark: Record<string, Tone> = { '+': 1, '0': 0, '-': -1 }

const pairs = new Map(
  rows
    .trim()
    .split('\n')
    .map((row): [string, Pair] => {
      const [kind = '', mine = '', its = '', tones = ''] = row.split(' ')
      const side = (text: string): Side => {
        const [role = '', who = '', mark = ''] = text.split('/')
        return { role, who, mark }
      }
      const told = relations.map((relation, at) => [relation, toneOfMark[tones[at]!]])
      return [kind, { mine: side(mine), its: side(its), tones: Object.fromEntries(told) as Pair['tones'] }]
    }),
)

/** What the one palace does to the other, and what follows. */
const bonds: Record<ElementRelation, Partial<Record<Tone, string>>> = {
  isBornBy: { 1: '它生我，对谁有利' },
  same: { 1: '两宫同气，合得来', 0: '两宫同气，不进不退' },
  bears: { 1: '我生它，先付出，后有回报', 0: '我生它，要先下功夫', [-1]: '我生它，出力多，回报少' },
  rules: { 1: '我克它，拿得住', 0: '我克它，要费力气', [-1]: '我克它，合不到一处' },
  isRuledBy: { 0: '它克我，会拖一阵', [-1]: '它克我，阻力大' },
}

export const relationOf = (mine: number, its: number): ElementRelation =>
  elementRelation(palaceOf(mine).element, palaceOf(its).element)

export function tellBond(mine: number, its: number, tone: Tone, who = '你'): string {
  if (mine === its) return tone > 0 ? '顺当' : '不进不退'
  const words: Record<string, string> = { 我: placeName(mine), 它: placeName(its), 谁: who }
  return bonds[relationOf(mine, its)][tone]!.replace(/[我它谁]/g, (word) => words[word]!)
}

const onMySide: Partial<Record<QuestionKind, string>> = { 考试: '考生', 比赛: '这一方' }

/** Undefined for a kind that one sign answers. */
export function findByPair(inquiry: Inquiry): Finding | undefined {
  const { kind, signs } = inquiry
  const pair = pairs.get(kind)
  if (!pair) return undefined
  const [mine, its] = placeSides(pair, inquiry)
  const tone = pair.tones[relationOf(mine.id, its.id)]
  // In love either one may be void, and leaves it open: both partners are told the same.
  const judge = kind === '感情' && signs.isVoid(mine.id) ? mine.id : its.id
  const isVoid = kind !== '比赛' && signs.isVoid(judge)
  const aid = findAid(inquiry, mine, its)
  // Papers come late rather than not at all, and a match needs no help from outside.
  const settled = tone === 0 && kind !== '文书' && kind !== '比赛' ? aid.tone : tone
  const verdict = isVoid ? verdictInVoid(kind, tone) : settled

  const [me, it] = [mine, its].map(({ role, who }) => `${signs.called(role)}（${who}）`)
  const places =
    mine.id === its.id
      ? `${me}和${it}同在${placeName(its.id)}`
      : `${me}在${placeName(mine.id)}，${it}在${placeName(its.id)}`
  // What the void takes back isn't promised first.
  const isTakenBack = verdict < 0 && tone > 0
  const bond = isTakenBack ? '' : `，${tellBond(mine.id, its.id, tone, onMySide[kind] ?? mine.who)}`
  const voidFact = kind === '感情' ? fact(-1, `${placeName(judge)}逢空亡，还做不得准`, judge) : emptyIn(judge)
  return {
    verdict,
    facts: [
      fact(isTakenBack ? 0 : tone, places + bond, mine.id, its.id),
      ...(kind === '失物' ? searchFacts(signs, its.id, verdict) : []),
      isVoid ? voidFact : aid,
      ...(hasOwnHelp(inquiry, mine, its) ? [helpIn(signs, mine.id)] : []),
    ],
    marks: [mine, its].map(({ id, mark }) => ({ id, word: mark })),
    due: dueOf(signs, isVoid ? judge : its.id),
  }
}

interface PlacedSide extends Side {
  id: number
}

function placeSides({ mine, its }: Pair, inquiry: Inquiry): [PlacedSide, PlacedSide] {
  const { kind, signs, person, name, isSecond } = inquiry
  const { self, partner } = heartRoles(inquiry)
  const place = (side: Side, role: Role): PlacedSide => ({ ...side, role, id: signs.find(role) })
  const me = { ...mine, who: name, mark: name }
  if (kind === '感情') return [place(me, self), place({ ...its, mark: pronounOf(partner) }, partner)]
  if (kind === '考试') return [place(mine, person), place(its, its.role)]
  // Whoever holds the title, or plays at home, waits for the other one.
  if (kind === '比赛' && isSecond) return [place(mine, its.role), place(its, mine.role)]
  return [mine.role === '日' ? place(me, person) : place(mine, mine.role), place(its, its.role)]
}

/** What decides where the two palaces don't. In an examination it is the paper. */
function findAid({ kind, signs }: Inquiry, mine: PlacedSide, its: PlacedSide): Fact {
  if (kind === '考试') return standingOf(signs, '丁', '考卷')
  const { id } = kind === '比赛' ? mine : its
  return helpIn(signs, id, id === its.id && '生开使'.includes(its.role))
}

/** Whether my palace has something to say that wasn't told yet. */
function hasOwnHelp({ kind, signs }: Inquiry, mine: PlacedSide, its: PlacedSide): boolean {
  if (kind === '失物' || kind === '比赛') return false
  return mine.id !== (kind === '考试' ? signs.find('丁') : its.id)
}

const verdictInVoid = (kind: QuestionKind, tone: Tone): Tone => {
  if (kind === '失物') return -1
  return kind === '感情' ? 0 : toneInVoid(tone)
}

const thieves: Record<string, string> = { 玄: '玄武', 朱: '朱雀' }

function searchFacts(signs: Signs, id: number, verdict: Tone): Fact[] {
  const thief = thieves[signs.at(id).god]
  return [
    searchFact(signs, id, verdict),
    ...(thief ? [fact(0, `${placeName(id)}有${thief}，可能被人拿走了`, id)] : []),
  ]
}
