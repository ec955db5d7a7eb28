import { branchRelation } from '../../calendar/branch-relations.ts'
import { elementRelation } from '../../calendar/element-relation.ts'
import { branchElement } from '../../calendar/ganzhi.ts'
import { relatedLines } from '../../classics/hexagram-cast.ts'
import { trigramElement } from '../../classics/hexagram-layout.ts'
import { hexagramOf } from '../../classics/zhouyi.ts'
import { isClashing, isJoining, type Figure, type LineState } from './lines.ts'
import type { Matter, MatterKind } from './matter.ts'
import { isActive, isFirm, reach, weigh, type Reason } from './strength.ts'
import type { UsefulLine } from './useful-line.ts'

/** What speaks for and against a matter, beyond the strength of its line: the rules of each kind in 增删卜易. */

interface Question {
  figure: Figure
  matter: Matter
  useful: UsefulLine
}

const wanted: MatterKind[] = ['财运', '工作', '考试', '婚姻', '合作', '文书', '家宅', '失物', '见人']
const feared: MatterKind[] = ['疾病', '平安', '官非', '出行', '孕育']

/** Things that one wants should come to 世, and 世 should be fit to receive them. */
function asWanted({ figure, matter: { kind, stands, isOthers }, useful: { line } }: Question): Reason[] {
  const { world, cast } = figure
  // Who asks for a relative neither brings the matter about nor stands in its way.
  if (isOthers) return []
  const { name, change } = world
  if (line === world) return [{ weight: 2, about: name, says: '正在世位，事情在自己手里' }]
  const reasons: Reason[] = []
  const relation = elementRelation(line.element, world.element)
  const goods = kind === '财运' || kind === '失物'
  if (relation === 'bears') reasons.push({ weight: 2, about: line.name, says: '来生世爻' })
  else if (branchRelation(line.branch, world.branch) === '六合')
    reasons.push({ weight: 2, about: line.name, says: '与世爻六合' })
  else if (relation === 'rules')
    reasons.push({
      weight: goods ? 1 : -1.5,
      about: line.name,
      says: goods ? '来克世爻，东西自己找上门' : '克世爻，成负担',
    })
  if (relation === 'isRuledBy' && stands !== '应' && change?.relative !== stands) {
    const isOfDay = [cast.pillars.day, cast.pillars.month].some(
      (pillar) => branchElement(pillar[1]!) === line.element,
    )
    reasons.push({ weight: isOfDay ? -1 : -3, about: name, says: '正是忌神，自己把事情挡住' })
  }
  if (change?.relative === stands && line.at !== world.at && change.back !== '回头克')
    reasons.push({ weight: 4, about: name, says: `发动，变出${stands}` })
  if (change?.back === '回头克')
    reasons.push({ weight: -5, about: name, says: `动化${change.branch}${change.element}回头克，自己先受伤` })
  if (change?.back === '回头生')
    reasons.push({ weight: 1, about: name, says: `动化${change.branch}${change.element}回头生` })
  if (world.month === 'clashed' && !change)
    reasons.push({ weight: -3.5, about: name, says: '月破，自己接不住' })
  return reasons
}

/** Against what one fears 子孙 is the relief, and turning into 官鬼 the worst. */
function asFeared({ figure: { lines, world }, useful: { line } }: Question): Reason[] {
  const reasons: Reason[] = []
  const relief = lines.find(
    (other) => other.relative === '子孙' && other.change && other !== line && reach(other) > 0,
  )
  if (world.relative === '子孙' && isFirm(world))
    reasons.push({ weight: 2.5, about: world.name, says: '正在世位，子孙能解忧' })
  else if (relief) reasons.push({ weight: 3, about: relief.name, says: '发动，子孙制住官鬼，能解忧' })
  if (line.change?.relative === '官鬼' && line.relative !== '官鬼')
    reasons.push({ weight: -5, about: line.name, says: '动而变鬼，忧事未了' })
  return reasons
}

/** Who is away comes when his line rules 世, or fades where he is. */
function asReturning({ figure: { world }, useful: { line } }: Question): Reason[] {
  const about = line.name
  const relation = elementRelation(line.element, world.element)
  const reasons: (Reason | false)[] = [
    line !== world && relation === 'rules' && { weight: 3, about, says: '来克世爻，人已有归意' },
    line !== world && relation === 'bears' && { weight: 1.5, about, says: '来生世爻，心里惦记这边' },
    line !== world && relation === 'isRuledBy' && { weight: -2, about, says: '被世爻克住，还没有动身' },
    line !== world && world.isVoid && { weight: 2.5, about: world.name, says: '旬空，空着位子等人到' },
    line.change?.back === '退神' && { weight: 3, about, says: '化退神，往回走' },
    line.change?.back === '进神' && { weight: -6, about, says: '化进神，还在往外走' },
  ]
  return reasons.filter((reason) => !!reason)
}

/** A new illness goes with a clash or a void, an old one gets worse by them. */
function asIllness({ figure, matter, useful: { line } }: Question): Reason[] {
  const { main, changed } = figure
  const clashing = isClashing(main) ? '是六冲卦' : isClashing(changed) ? '变成六冲卦' : ''
  const empty = line.isVoid ? '旬空' : line.change?.isVoid ? '化空' : ''
  const sign = clashing || empty
  const about = clashing ? hexagramOf(figure.cast.lines).name : line.name
  const reasons: Reason[] = []
  if (sign && matter.since === 'recent') reasons.push({ weight: 7, about, says: `${sign}，新病主愈` })
  if (sign && matter.since === 'long') reasons.push({ weight: -5, about, says: `${sign}，久病难退` })
  // Without a word about its age the reader has to choose.
  if (sign && !matter.since)
    reasons.push({ weight: 0, about, says: `${clashing || '逢空'}，新病容易好，久病要当心` })
  if (matter.since === 'long' && line.change?.back === '退神')
    reasons.push({ weight: -4, about: line.name, says: '久病化退神，精神在减' })
  return reasons
}

function ofWhole({ figure: { cast, main, changed }, matter: { kind } }: Question): Reason[] {
  const { name } = hexagramOf(cast.lines)
  const after = hexagramOf(relatedLines(cast).changed).name
  const isPure = main.generation === '八纯卦' && changed.generation === '八纯卦'
  if (isPure && elementRelation(trigramElement(changed.palace), trigramElement(main.palace)) === 'rules')
    return [{ weight: -8, about: name, says: `变${after}，整卦回头受克，用神再旺也吃力` }]
  if (!wanted.includes(kind)) return []
  if (isClashing(main) && isJoining(changed))
    return [{ weight: 6, about: name, says: `变${after}，六冲变六合，先难后成` }]
  if (isJoining(main) && isClashing(changed))
    return [{ weight: -3, about: name, says: `变${after}，六合变六冲，先热后散` }]
  if (kind !== '婚姻') return []
  if (isClashing(main)) return [{ weight: -2, about: name, says: '是六冲卦，聚了容易散' }]
  return isJoining(main) ? [{ weight: 1, about: name, says: '是六合卦，彼此合得来' }] : []
}

/** In a contest the other side's strength counts against one's own. */
function ofContest({ figure }: Question): Reason[] {
  const { world, response } = figure
  const relation = elementRelation(world.element, response.element)
  return [
    ...weigh(response, figure, { called: '对方' }).map((reason) => ({ ...reason, weight: -reason.weight })),
    ...(relation === 'rules' ? [{ weight: 2, about: world.name, says: `克${response.name}，我能制人` }] : []),
    ...(relation === 'isRuledBy' ? [{ weight: -2, about: response.name, says: '克世爻，人能制我' }] : []),
  ]
}

/** 父母 brings the rain; 妻财 and 子孙 drive it away when they move. */
const ofWeather = ({ figure: { lines } }: Question): Reason[] =>
  lines
    .filter((line) => isActive(line) && (line.relative === '妻财' || line.relative === '子孙'))
    .map((line) => ({
      weight: -3 * reach(line),
      about: line.name,
      says: `${line.change ? '发动' : '暗动'}，主晴`,
    }))

// Parents and husbands live by what 子孙 fights.
const isFearedFor = ({ kind, stands }: Matter) =>
  feared.includes(kind) && stands !== '父母' && stands !== '官鬼'

/** The lines of 子孙 that free an asker who is 官鬼 himself: they rule his line, and do him good by it. */
export const relievingLines = ({ figure, matter, useful }: Question): LineState[] =>
  isFearedFor(matter) && useful.line.relative === '官鬼'
    ? figure.lines.filter(({ relative }) => relative === '子孙')
    : []

export function judge(question: Question): Reason[] {
  const { figure, matter, useful } = question
  const { kind } = matter
  const isFeared = isFearedFor(matter)
  return [
    ...useful.reasons,
    ...weigh(useful.line, figure, {
      ignored: relievingLines(question),
      called: kind === '比赛' ? '自己' : '用神',
    }),
    ...(wanted.includes(kind) ? asWanted(question) : []),
    ...(isFeared ? asFeared(question) : []),
    ...(kind === '行人' ? asReturning(question) : []),
    ...(kind === '疾病' ? asIllness(question) : []),
    ...(kind === '比赛' ? ofContest(question) : []),
    ...(kind === '天气' ? ofWeather(question) : []),
    ...ofWhole(question),
  ]
}
