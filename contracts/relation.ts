import type { DayDate } from './calendar.ts'
import type { JsonRecord } from './read.ts'

/**
 * How two people stand to each other. Whatever compares two says by it what concerns them: friends want to know about
 * trust, partners in business about who decides, and only a couple hears of love.
 */
export const relationNames = {
  couple: '夫妻恋人',
  parent: '父母子女',
  kin: '手足亲戚',
  friend: '朋友',
  work: '同事合伙',
}
export type Relation = keyof typeof relationNames

/** For whoever reads on from a comparison: taken for a couple, two friends would be told of love again. */
export const relationText = (relation: Relation | null): string =>
  relation && relation !== 'couple' ? `两人的关系：${relationNames[relation]}` : ''

export const isRelation = (value: unknown): value is Relation =>
  typeof value === 'string' && Object.hasOwn(relationNames, value)

/** The words of a role that tell of it. The first that fits counts: a 男朋友 is no 朋友, and a 学姐 no sister. */
const roles: [Relation | null, RegExp][] = [
  // Pupils, their masters and helpers are none of these, whatever their names have in them.
  [null, /师[母父傅]|徒弟|弟子|学生|老师|月嫂/],
  ['work', /合作|股东/],
  [
    'couple',
    /伴侣|配偶|妻子|丈夫|老婆|老公|老伴|爱人|太太|^媳妇|^先生$|夫人|另一半|对象|恋人|情人|心上人|男友|女友|男朋友|女朋友|未婚[夫妻]|前[夫妻]|^[前现]任$/,
  ],
  [
    'friend',
    /朋友|同学|闺蜜|知己|死党|哥们|发小|同桌|战友|室友|[校球牌]友|玩伴|小伙伴|邻居|学[长姐弟妹]|师[兄姐弟妹]/,
  ],
  [
    'work',
    /同事|合伙人|搭档|队友|伙伴|领导|[上下]属|员工|老板|上司|[上下]级|主管|经理|总监|客户|甲方|乙方|供应商|投资人|秘书|助理|店长|顾客|买家|卖家/,
  ],
  // Of one's own age, though their names begin as those of uncles and aunts do.
  ['kin', /[大小][姨姑舅叔伯][子姐哥]|妯娌|连襟|亲家/],
  [
    'parent',
    /父[亲母]|[祖养继]父|[母爸妈爹]|子女|儿子|女儿|闺女|孩子|娃|爷爷|奶奶|姥[姥爷]|外公|外婆|公公|婆婆|家[公婆]|^老?娘$|岳|儿媳|女婿|丈人|[继养干][子女]|[大二小宝]宝|[叔姑舅姨婶伯]|孙[子女儿媳]|[外曾]孙|侄|外甥/,
  ],
  ['kin', /兄弟|姐妹|[哥姐弟妹嫂]|亲戚/],
]

/** The last word counts: 儿子的老师 is no son. */
export const personIn = (role: string): string => role.split('的').at(-1)!

/** What somebody of this role is to the user; null for 其他 and the like. */
export function relationByRole(role: string): Relation | null {
  const relation = roles.find(([, words]) => words.test(personIn(role)))?.[0] ?? null
  const owner = role.slice(0, Math.max(0, role.lastIndexOf('的')))
  // 儿子的女朋友 is to the user what his son is.
  return relation === 'couple' && owner && owner !== '我' ? relationByRole(owner) : relation
}

const couples =
  '父亲母亲 爸爸妈妈 爷爷奶奶 外公外婆 姥爷姥姥 公公婆婆 岳父岳母 叔叔婶婶 伯伯婶婶 舅舅舅妈 姑姑姑父 姨妈姨父 兄弟嫂子 哥哥嫂子 姐妹姐夫 姐姐姐夫 姐妹妹夫 妹妹妹夫 儿子儿媳 女儿女婿'.split(
    ' ',
  )

/** By what they are to the user, who may be neither. */
export const areCouple = (role: string, other: string): boolean =>
  couples.some((pair) => [role + other, other + role].includes(pair))

export const isOfFamily = (relation: Relation): boolean => ['couple', 'parent', 'kin'].includes(relation)

/** Before it was told, requests and links said only whether two are relatives. */
export function askedRelation({ relation, areRelatives }: JsonRecord): Relation | null {
  if (isRelation(relation)) return relation
  return areRelatives === true || areRelatives === 'true' ? 'kin' : null
}

/** Nobody younger is matched as husband or wife. By full years. */
export const isMinor = (birth: DayDate, today: DayDate): boolean =>
  today.year - birth.year - (today.month * 31 + today.day < birth.month * 31 + birth.day ? 1 : 0) < 18

/** As what people of these births can be compared: nobody under 18 has a partner or a business. */
export const relationsFor = (births: DayDate[], today: DayDate): Relation[] =>
  births.some((birth) => isMinor(birth, today))
    ? ['parent', 'kin', 'friend']
    : (Object.keys(relationNames) as Relation[])

/** The least that lies between two generations. */
const yearsApart = 16

export const areGenerations = (one: DayDate, other: DayDate): boolean =>
  Math.abs(one.year - other.year) >= yearsApart

/** As what two are compared, whatever was asked. Where nobody said it they are taken for a couple. */
export function relationOf(asked: Relation | null, one: DayDate, other: DayDate, today: DayDate): Relation {
  const open = relationsFor([one, other], today)
  const relation = asked ?? 'couple'
  if (open.includes(relation)) return relation
  return areGenerations(one, other) ? 'parent' : 'friend'
}

/** Each two of so many, by their places: 0 and 1, 0 and 2, … 1 and 2, … */
export const pairsOf = (people: readonly unknown[]): [first: number, second: number][] =>
  people.flatMap((_, first) =>
    people.slice(first + 1).map((_each, after): [number, number] => [first, first + 1 + after]),
  )
