import { branches, clashBranch, elements, mod, pillarAt, pillarPosition } from '../../calendar/ganzhi.ts'
import { elementOf, placeKeys, tiesOf, type PlaceKey, type Places, type Tie } from './lesson.ts'

/** 课体: what the four positions form together. */
export interface Pattern {
  name: string
  /** Which positions form it, and how. */
  ground: string
  says: string
  /** It stands in the way of whatever is asked. */
  isBarrier: boolean
}

interface Facts {
  places: Places
  /** Branches of 贵神, 将神 and 地分. */
  branches: [string, string, string]
  has: (...ties: Tie[]) => boolean
}

type Rule = Pattern & { holds: (facts: Facts) => boolean }

/** The text is "ground：meaning". */
function rule(name: string, holds: Rule['holds'], text: string, isBarrier = false): Rule {
  const [ground, says] = text.split('：') as [string, string]
  return { name, holds, ground, says, isBarrier }
}
const byTies = (name: string, ties: string, text: string): Rule =>
  rule(name, ({ has }) => has(...(ties.split(' ') as Tie[])), text)

/** 关, 隔 and 锁: the general closes the gate of 酉 or 卯, and the spirit may open it again. */
const gate = (name: string, earth: string, closing: string, opening: string, opened: string): Rule[] => {
  const isClosed = ({ places }: Facts) => places.方.branch === earth && elementOf(places.将) === closing
  const isOpen = ({ places }: Facts) => elementOf(places.神) === opening
  return [
    rule(
      `${name}课`,
      (facts) => isClosed(facts) && !isOpen(facts),
      `地分${earth}上见${closing}将：门户闭塞，出行不通，行人不到，访人不见，看病、怀孕要多留心。`,
      true,
    ),
    rule(
      `${opened}课`,
      (facts) => isClosed(facts) && isOpen(facts),
      `地分${earth}上见${closing}将，又有${opening}神破开：先阻后通，利脱困、出行与病孕。`,
    ),
  ]
}

const isTrine = (trine: string) => (facts: Facts) => [...trine].every((sign) => facts.branches.includes(sign))

const areNeighbours = (step: number) => (facts: Facts) => {
  const [spirit, general, earth] = facts.branches.map((branch) => branches.indexOf(branch))
  return mod(general! - earth!, 12) === mod(step, 12) && mod(spirit! - general!, 12) === mod(step, 12)
}

const hasStems =
  (...wonders: string[]) =>
  ({ places: { 干, 神, 将 } }: Facts) =>
    wonders.some((stems) => [...stems].every((stem) => [干.stem, 神.stem, 将.stem].includes(stem)))

/** The telling ones first. */
const rules: Rule[] = [
  rule(
    '朝元课',
    ({ branches: [a, b, c] }) => a === b && b === c,
    '神、将、方三位同支：事体闭伏不动，见上级可以，常人无所进展。',
  ),
  rule(
    '俱比课',
    ({ places }) => new Set(placeKeys.map((key) => elementOf(places[key]))).size === 1,
    '干、神、将、方同气而无生克：同类相争，事情重叠拖延，病也去得慢。',
    true,
  ),
  rule(
    '伏吟课',
    ({ branches: [, b, c] }) => b === c,
    '将神伏在地分：诸事不动，盼人则很快就到，逃亡者仍藏在原处。',
    true,
  ),
  rule(
    '反吟课',
    ({ branches: [, b, c] }) => clashBranch(b) === c,
    '将神与地分相冲：事情反复，吉凶都难定局。',
    true,
  ),
  ...gate('关', '酉', '木', '金', '斩关'),
  ...gate('隔', '卯', '土', '木', '毁隔'),
  ...gate('锁', '卯', '金', '火', '破锁'),
  rule('炎上课', isTrine('寅午戌'), '神、将、方合成寅午戌火局：利财帛、文书之喜。'),
  rule('曲直课', isTrine('亥卯未'), '神、将、方合成亥卯未木局：利交易、婚姻与会合。'),
  rule('润下课', isTrine('申子辰'), '神、将、方合成申子辰水局：事在往来迁移与争竞。'),
  rule('从革课', isTrine('巳酉丑'), '神、将、方合成巳酉丑金局：事多变革，感情上防轻浮。'),
  rule(
    '三奇课',
    hasStems('甲戊庚', '乙丙丁', '壬癸辛'),
    '干、神、将三干成奇：上下相辅，利见有地位的人，喜庆多。',
  ),
  byTies('升课（相生）', '方生将 将生神 神生干', '方、将、神、干逐位上生：有人远行，所求得喜。'),
  byTies('升课（相克）', '方克将 将克神 神克干', '方、将、神、干逐位上克：被迫外出，身边多口舌。'),
  byTies('降课（相生）', '干生神 神生将 将生方', '干、神、将、方逐位下生：外面添人进财，行人归来。'),
  byTies('降课（相克）', '干克神 神克将 将克方', '干、神、将、方逐位下克：外人上门索取，以致口舌。'),
  byTies('归身相生课', '干生神 干生将 干生方', '人元生下三位：外人添进财物，争讼得理，有人引荐。'),
  byTies('归身相克课', '干克神 干克将 干克方', '人元克下三位：外来逼索，内里受损。'),
  byTies('进体相生课', '方生干 方生神 方生将', '地分生上三位：利求见贵人，求财吉。'),
  byTies('进体相克课', '方克干 方克神 方克将', '地分克上三位：合力谋事，可图财禄。'),
  byTies('众生贵神课', '干生神 将生神 方生神', '干、将、方同来生贵神：内外顺从，升职进财。'),
  byTies('众生地分课', '干生方 神生方 将生方', '干、神、将同来生地分：外力成全内事，晚辈有喜。'),
  byTies('神将同生课', '神将比 神生干 神生方', '神、将同气，生干、方两头：志向不同而都能成。'),
  byTies('神将同克课', '神将比 神克干 神克方', '神、将同气，克干、方两头：兄弟不和，人散财离。'),
  byTies('主客同生课', '干方比 干生神 干生将', '干、方同气，生神、将两位：上下同心。'),
  byTies('主客同克课', '干方比 干克神 干克将', '干、方同气，克神、将两位：上下逼迫，有理难诉。'),
  byTies('上并克下课', '干神比 将方比 神克将', '干、神并力克将、方：小人争斗，多纷扰。'),
  byTies('下并克上课', '干神比 将方比 将克神', '将、方并力克干、神：尊长动怒，内外不和。'),
  byTies('隔克课', '神克方 将克干 干克神', '神克方、将克干、干克神：彼此牵制，事理不明。'),
  byTies('分局相生课', '神生干 将生方', '神生干、将生方：一事分作两头，各有所趋而都吉。'),
  byTies('分局相克课', '神克干 将克方', '神克干、将克方：一事分作两头，守正者吉，图侥幸者凶。'),
  byTies('合局相生课', '干生神 方生将', '干生神、方生将：两事并作一事，内外合力。'),
  byTies('合局相克课', '干克神 方克将', '干克神、方克将：和中有不和，先喜后生嫌隙。'),
  rule('连茹课（顺）', areNeighbours(1), '方、将、神三支顺连：事情接连而来，多顺，应在将来。'),
  rule('连茹课（逆）', areNeighbours(-1), '方、将、神三支逆连：事情牵缠，多逆，应在过去。'),
  rule('神将反吟课', ({ branches: [a, b] }) => clashBranch(a) === b, '贵神与将神相冲：内外不和，事来得快。'),
  rule('神将伏吟课', ({ branches: [a, b] }) => a === b, '贵神与将神同支：想动而未动，疑惑不决。'),
  byTies('次比课', '神将比', '贵神与将神比和：事在亲属门户之间。'),
  byTies('近比课', '干神比', '人元与贵神比和：事关自己与亲属。'),
  byTies('正比课', '干方比', '干、方比和：为自己的事，求知己、结交多吉。'),
  byTies('远比课', '将方比', '将神与地分比和：为别人的事。'),
]

export function patternsOf(places: Places): Pattern[] {
  const ties = new Set(tiesOf(places).map(({ tie }) => tie))
  const facts: Facts = {
    places,
    branches: [places.神.branch, places.将.branch, places.方.branch],
    has: (...wanted) => wanted.every((tie) => ties.has(tie)),
  }
  return rules.filter(({ holds }) => holds(facts))
}

// ---- 空亡 ----

/** 旬首: the pillar that opens the day's decade. */
export function decadeHead(day: string): string {
  const position = pillarPosition(day)
  return pillarAt(position - (position % 10))
}

/** 四大空亡: the element that the day's decade lacks, "" when it lacks none. */
export const missingElement = (day: string): string =>
  ({ 子: '水', 午: '水', 寅: '金', 申: '金' })[decadeHead(day)[1]!] ?? ''

/** The positions that have it all the same. */
export const lackingPlaces = (day: string, places: Places): PlaceKey[] =>
  placeKeys.filter((key) => elementOf(places[key]) === missingElement(day))

// ---- 五行聚管 ----

/** How many there are of each element, the most first: "二金一木一水". */
function countElements(places: Places): string {
  const all = placeKeys.map((key) => elementOf(places[key]))
  const counts = elements.map((element) => [element, all.filter((each) => each === element).length] as const)
  return counts
    .filter(([, count]) => count)
    .sort(([, one], [, other]) => other - one)
    .map(([element, count]) => ' 一二三四'[count]! + element)
    .join('')
}

const mixtures: Record<string, [isGood: boolean, says: string]> = {
  三水一金: [true, '利读书求官，文名可成。'],
  三水一木: [true, '家业渐旺，晚辈有出息。'],
  三火一金: [false, '家里人的身体要留意，伤口好得慢。'],
  三金一火: [true, '有贵人接引，家业由此富足。'],
  三土一金: [true, '出聪慧有才学的人。'],
  二金二水: [true, '两口子都能干，家里热闹，钱粮足。'],
  二金一木一水: [true, '家中和睦，晚辈出色。'],
  二木一金一水: [true, '子弟聪明，田宅无灾，仍有进财之喜。'],
  二木一火一土: [true, '人旺宅兴，求职位有喜。'],
  三水一土: [false, '家业难守，家里操心多。'],
  三火一木: [false, '钱财散失，家里人容易累着。'],
  三火一土: [false, '家人不和，产业渐耗。'],
  三火一水: [false, '家里规矩松，产业有失。'],
  三木一水: [false, '兄弟失和，处事不长远，防受骗。'],
  三木一火: [false, '钱粮不足，晚辈不安分。'],
  三木一土: [false, '手头紧，感情上有隔阂。'],
  三金一水: [false, '多争讼，产业不顺。'],
  三金一木: [false, '晚辈体弱，家人要多休息。'],
  三土一木: [false, '事多乖张，防官非。'],
  二木二土: [false, '容易劳累，也防官非。'],
  二土一木一水: [false, '有人暗中使绊，家里人要多休息。'],
  二木一土一水: [false, '家里常有争执，外出求财不利。'],
  二火一木一金: [false, '容易上火，防官事牵连。'],
  二火一土一水: [false, '家里有争执，产业渐耗，多照顾母亲。'],
  二金一火一水: [false, '晚辈的身体要留意，少熬夜、少用眼。'],
}

export interface Mixture {
  name: string
  isGood: boolean
  says: string
}

/** Nothing for a mixture on which the old book contradicts itself or is silent. */
export function mixtureOf(places: Places): Mixture | undefined {
  const name = countElements(places)
  if (name === '三土一水' && '丙丁'.includes(places.干.stem))
    return { name, isGood: true, says: '人元见丙丁，刚强而能发达。' }
  const known = mixtures[name]
  return known && { name, isGood: known[0], says: known[1] }
}
