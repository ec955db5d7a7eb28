import type { Relation } from '../../contracts/relation.ts'

/**
 * Texts that speak of somebody's life are written for grown-ups. The words of a sentence say for whom it holds: who has
 * no superiors hears nothing of 上司, in whichever table it stands.
 */

/** Whom a text speaks to, at the time that it speaks of. */
export interface Listener {
  /** As the luck cycles count it (虚岁); of two people both. Null counts as grown up. */
  ages: readonly (number | null)[]
  /** A whole life is told, so a child may hear of what comes later, and the old of what has been. */
  hearsWholeLife?: boolean
  /** Said so himself: he is told what pupils are told. */
  isStudent?: boolean
  /** How two who are compared stand to each other. Only a couple hears of love. */
  relation?: Relation
}

/**
 * Where silence would leave a hole there is another wording: for children, for those of them who are at school already
 * (from 13 on), for those who have retired or are as old as `lateFrom`, for two who are no couple, and for those of them
 * who work together.
 */
export type Line =
  | string
  | {
      text: string
      child?: string
      youth?: string
      late?: string
      lateFrom?: number
      others?: string
      work?: string
    }

/** Behind a bar stands what a small child hears in its place, and behind another what the old do. `end` closes each. */
export function lineOf(told: string, end = ''): Line {
  const [text, child, late] = told.split(' | ').map((each) => each && each + end) as [
    string,
    string?,
    string?,
  ]
  return child || late ? { text, ...(child && { child, youth: text }), ...(late && { late }) } : text
}

/** What grown-ups live, where no word of it says so. */
export const ofGrownUps = (text: string, lateFrom = 61): Line => ({
  text,
  child: `长大以后，${text}`,
  youth: `将来，${text}`,
  late: `年轻时，${text}`,
  lateFrom,
})

declare const passed: unique symbol

/** A text that `say` has passed. Answers are made of it, so that none gets past. */
export type Said = string & { readonly [passed]: true }

/** Until then most people study, and many who don't have no staff and no customers of their own. */
export const firstWorkingAge = 23

/** The ages at which people have such a thing. */
const matters: { words: RegExp; from: number; to: number; isLove?: true }[] = [
  {
    words:
      /上司|上级|收工后|领导(?!力)|同事|客户|下属|部属|岗位|职场|求职|跳槽|升职|升迁|晋升|打拼|加薪|创业|应酬|合伙|股份|加班|下班|开会|谈合作|合作伙伴|在家办公|推一把|资历撑|位置越高|自己的家也|大小事都靠|缺人都去顶|公家的事|贷款、保险/,
    from: firstWorkingAge,
    to: 60,
  },
  {
    words:
      /站稳脚(?!跟)|强的组织|工作(?!日)|事业|职业|做熟的行当|职位|职务|行业|生意|经营|进账|收入|挣钱|赚|挣法|换钱|变成钱|开车|在外的日子|办事的口气|文书和手续|卖给谁/,
    from: firstWorkingAge,
    to: 65,
  },
  {
    words:
      /买卖|担保|作保|借贷|借钱|合同|投资|账目|账单|算账|贷款|签约|大额|资金|保险、|税务|遗产|旧业|财力|接济|共事|(?:合用的|共同的|合|谈|分)钱|量入为出|钱财(?=进出|来去|计较|留一份|多从|守不牢)/,
    from: 19,
    to: Infinity,
  },
  { words: /产业|房产|买房|置业|本钱|欠账/, from: firstWorkingAge, to: Infinity },
  { words: /面试/, from: firstWorkingAge, to: 50 },
  // What somebody could become.
  { words: /适合[^。；]*(?:的工作|财务|财政|行政|医药|业务|销售|带团队)/, from: firstWorkingAge, to: 60 },
  { words: /饮酒|喝酒|酒肉|酒桌|喝一杯|高兴要喝/, from: 19, to: Infinity },
  {
    words: /伴侣|另一半|夫妻|两口子|成家|结婚|婚姻|配偶/,
    from: firstWorkingAge,
    to: Infinity,
    isLove: true,
  },
  // Whoever is younger seldom has any.
  { words: /子女|儿女|晚辈|和孩子、|孩子(?=、爱好|也会|最让)/, from: 28, to: Infinity },
  {
    words:
      /吸引你的|爱得|爱上|爱起来|什么样的伴|情人|喜欢谁|感情[里上]|长久的(?:关系|感情)|[对为]感情|感情(?=会让|要么|经得起|来得|运|生活)/,
    from: 19,
    to: Infinity,
    isLove: true,
  },
  // When to marry, and no more than that: parents of fifty talk of weddings.
  { words: /宜晚|早婚|再谈婚事/, from: 19, to: 44, isLove: true },
  // How one finds somebody. At fifty most have.
  {
    words:
      /一见就喜欢|一头热|追求者|追求喜欢|追逐|脱单|相亲|遇到喜欢的人|喜欢的人多半|遇到的人更合得来|感情(?=开始|常从)|说不?出口的心动|心动的前提|恋爱(?=和创作都|你都|也从)/,
    from: 19,
    to: 50,
    isLove: true,
  },
  {
    words: /恋爱(?!观)|恋人|心动|为爱|婚事|桃花|暧昧|吃醋|喜欢的人多少/,
    from: 19,
    to: 70,
    isLove: true,
  },
  { words: /父亲|母亲|父母|长辈|考试|升学|老师|同学/, from: 0, to: 65 },
  { words: /前辈|提携/, from: 0, to: 50 },
  { words: /作业|功课/, from: 7, to: 25 },
]

/** Places in a chart are called by people and matters, and old friends stay. */
const names = /第\d+宫（[^）]*）|[一-鿿]{2}宫|老同[事学]/g

/** What a sentence says itself of its time. */
const later =
  /(?:工作|成家|离家|毕业|父母)以后|[\d十]岁|将来|后半生|日后|长大|成年|青年|中年|晚年|老来|岁以?后/
const past =
  /一路走来|年纪越大|当年|晚年|后半生|年轻|青年|少年|从前|早年|中年|一生|一辈子|以前|这些年|那些年|退休/

const isNoCouple = ({ relation = 'couple' }: Listener): boolean => relation !== 'couple'

const isChild = ({ ages }: Listener): boolean => ages.some((age) => age !== null && age < 19)
/** Too young to know himself in what is said of grown-ups. */
export const isSmall = ({ ages }: Listener): boolean => ages.some((age) => age !== null && age < 13)
const isLate = ({ ages }: Listener, from = 61): boolean => ages.some((age) => age !== null && age >= from)

/** Why a sentence isn't for him: it speaks of what is ahead of him, of what is over, or of love to two who are no couple. */
function misfitOf(listener: Listener, sentence: string): 'ahead' | 'over' | 'love' | undefined {
  const { ages, relation } = listener
  const plain = sentence.replace(names, '')
  for (const { from, to, isLove } of matters.filter(({ words }) => words.test(plain))) {
    if (isLove && isNoCouple(listener)) return 'love'
    if (ages.some((age) => age !== null && age < from)) return 'ahead'
    // Whoever is compared with a colleague works, at seventy too.
    if (relation !== 'work' && ages.some((age) => age !== null && age > to)) return 'over'
  }
  return undefined
}

/** Sentences, and within them what a semicolon parts, stand by themselves. */
const sentences = /[^。；！？]*[。；！？]?/g

/** The end of a sentence that bids somebody do something. When the time is over it helps nobody. */
const advice =
  /，[^，。；（]*(?:[要宜](?:有字据|[看分写]?清|特别谨慎|谨慎|慎重|有节制|留|细看|和气|定规矩|多保养|学的|防的|彻底)|要先?(?:分清|问过)|要学着|多问|多看[看一]|当面说|说开才好|要耐心|留余地|对一次账|隔一夜|不必|先存后花|更要歇|要常联系)[^，。；（]*/g

/** Puts a time in front of a line that names none itself, but behind what it is called by, as in "财运：" or "有火星同宫，也有另一面：". */
export function afterLabel(line: string, words: string): string {
  const label = /^[^。；：]+：/.exec(line)?.[0] ?? ''
  const told = line.slice(label.length)
  if (/^(?:长大|(?:成家|工作|毕业)以后|将来|后半生|晚年|年轻|一路走来)/.test(told)) return line
  const isOver = /^(?:年轻时|一路走来)/.test(words)
  return label + words + (isOver ? told.replace(/^[^。]*/, (first) => first.replace(advice, '')) : told)
}

/** In what words a time is told that isn't the listener's own. */
function otherTime(listener: Listener, misfit: 'ahead' | 'over' | 'love'): string {
  if (!listener.hearsWholeLife || misfit === 'love') return ''
  if (misfit === 'ahead') return isSmall(listener) ? '长大以后，' : '将来，'
  return isLate(listener, 45) ? '年轻时，' : ''
}

/** The line up to where it stops being true: what follows would hang in the air, but as a part of his life. */
function upToMisfit(listener: Listener, line: string): string {
  let kept = ''
  for (const [sentence] of line.matchAll(sentences)) {
    const misfit = misfitOf(listener, sentence)
    // What a semicolon joins is told of the same time.
    const soFar = kept.slice(kept.lastIndexOf('。') + 1) + sentence
    if (misfit && (misfit === 'love' || !(misfit === 'ahead' ? later : past).test(soFar))) {
      const when = otherTime(listener, misfit)
      return when ? kept + afterLabel(line.slice(kept.length), when) : kept.replace(/；$/, '。')
    }
    kept += sentence
  }
  return kept
}

const firstSentence = (text: string): string => /^[^。；]*/.exec(text)![0]

/** Which of the wordings is his, before it is cut where it stops being true. */
export function wordingFor(listener: Listener, line: Line): string {
  if (typeof line === 'string') return line
  const { text, child, youth = child, late, lateFrom, others, work = others } = line
  return (
    (isNoCouple(listener) ? (listener.relation === 'work' ? work : others) : undefined) ??
    (isChild(listener)
      ? isSmall(listener)
        ? child
        : youth
      : isLate(listener, lateFrom)
        ? late
        : listener.isStudent || misfitOf(listener, firstSentence(text)) === 'ahead'
          ? youth || undefined
          : undefined) ??
    text
  )
}

const sayOne = (listener: Listener, line: Line): string =>
  wordingFor(listener, line)
    .split('\n')
    .map((part) => upToMisfit(listener, part))
    .filter(Boolean)
    .join('\n')

/** What he may hear of the lines, each up to where it stops being true of him. */
export const say = (listener: Listener, ...lines: Line[]): Said =>
  lines.map((line) => sayOne(listener, line)).join('') as Said

/** Neither talks nor walks yet, or hardly. By 虚岁. */
export const isBaby = (age: number | null): boolean => age !== null && age < 4

/** What stands before somebody's character while he is too small to show it. */
export const beforeTrait = (age: number | null): string => (isBaby(age) ? '过几年看得出来：' : '')

/** It says itself when it holds, or will be told of later as it is. */
const isDated = (listener: Listener, told: string): boolean =>
  later.test(told) || told.includes('从小') || misfitOf(listener, firstSentence(told)) === 'ahead'

/** A line on somebody's character, which a baby is told of the years to come. */
export function traitOf(listener: Listener, line: Line): Line {
  const before = beforeTrait(listener.ages[0]!)
  const told = wordingFor(listener, line)
  return !before || told.startsWith(before) || isDated(listener, told) ? line : before + told
}

/** Above what is said of two people, one of whom is a baby. */
export const babyNote = (people: readonly { name: string; age: number | null }[]): string => {
  const baby = people.find(({ age }) => isBaby(age))
  return baby ? `${baby.name}还小，下面说的是往后几年的相处。` : ''
}

/** Puts names into the gaps of a text, after it was said: somebody may be called 父亲 or 李老师. */
export const fillIn = (text: Said, names: Record<string, string>): Said =>
  text.replace(/\{(\w+)\}/g, (gap, name: string) => names[name] ?? gap) as Said
