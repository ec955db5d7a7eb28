import type { LiuyaoGender } from '../../../contracts/liuyao.ts'
import type { QuestionKind } from '../../../contracts/answer.ts'
import type { Relative } from '../../classics/hexagram-layout.ts'
import { findMatter, isAboutParting, type MatterKind as CommonKind } from '../../classics/matters.ts'
import { readQuestion } from '../../classics/question.ts'

/** What stands for a matter in a hexagram (用神). */

/** 世 is who asks, 应 the other side. */
export type Stands = Relative | '世' | '应'

/** 问人: only somebody is named. "": nothing was recognised. */
export type MatterKind = CommonKind | '文书' | '平安' | '问人' | ''

/** Two more kinds, for which only this method has a line. */
const ownWords = {
  文书: /文书|证件|护照|执照|批文|手续|公文|信件|消息|车/,
  平安: /平安|安全|脱险|脱困|避祸|灾|危险|凶险|吉凶|运势|运气|流年/,
}

interface Rule {
  /** For whom or what no other word speaks. */
  stands: Stands
  /** The person that is named counts instead. */
  isAboutSomebody?: boolean
}

const rules: Record<Exclude<MatterKind, '问人' | ''>, Rule> = {
  天气: { stands: '父母' },
  失物: { stands: '妻财' },
  行人: { stands: '应', isAboutSomebody: true },
  官非: { stands: '世', isAboutSomebody: true },
  孕育: { stands: '子孙', isAboutSomebody: true },
  疾病: { stands: '世', isAboutSomebody: true },
  考试: { stands: '父母' },
  比赛: { stands: '世' },
  // By who asks, below.
  婚姻: { stands: '应' },
  合作: { stands: '应' },
  工作: { stands: '官鬼' },
  财运: { stands: '妻财' },
  家宅: { stands: '父母' },
  出行: { stands: '世', isAboutSomebody: true },
  见人: { stands: '应', isAboutSomebody: true },
  文书: { stands: '父母' },
  平安: { stands: '世', isAboutSomebody: true },
}

const partners: Record<LiuyaoGender, Stands> = { male: '妻财', female: '官鬼', '': '应' }

/** Who asks for a relative asks as that one's family: 妻财 for a son's match, 官鬼 for a daughter's. */
const relatives: [words: RegExp, LiuyaoGender][] = [
  [/女儿|闺女|孙女|侄女|外甥女|姐姐|妹妹/, 'female'],
  [/儿子|孙子|侄子|外甥|哥哥|弟弟/, 'male'],
]

const partnerWords: [words: RegExp, stands: Stands][] = [
  [/女朋友|女友|老婆|太太|(?<![儿孙])媳妇|(未婚|前)?(?<!夫)妻子?/, '妻财'],
  [/男朋友|男友|老公|丈夫|(未婚|前)夫(?!妻)/, '官鬼'],
]

/** A partner who is named stands for himself, whoever asks. When both sides are named, who asks decides. */
function partnerIn(matter: string) {
  const named = partnerWords.flatMap(([words, stands]) => {
    const [person] = words.exec(matter) ?? []
    return person ? { stands, person } : []
  })
  return named.length === 1 ? named[0] : undefined
}

function matchOf(
  matter: string,
  gender: LiuyaoGender,
): Pick<Matter, 'stands' | 'person' | 'isAskedForPerson'> {
  const partner = partnerIn(matter)
  if (partner) return partner
  for (const [words, own] of relatives) {
    const [person] = words.exec(matter) ?? []
    if (person) return { stands: partners[own], person, isAskedForPerson: true }
  }
  return { stands: partners[gender], person: '' }
}

const people: { stands: Stands; words: string }[] = [
  { stands: '子孙', words: '女婿 儿子 女儿 孩子 宝宝 小孩 孙子 孙女 外孙 侄 外甥 学生 徒弟 宠物 猫 狗 子女' },
  {
    stands: '父母',
    words:
      '岳父 岳母 公公 婆婆 父亲 母亲 父母 爸爸 妈妈 爷爷 奶奶 外公 外婆 姥 伯 叔 舅 姑姑 姑妈 姨 长辈 老师 师父 爸 妈 父 母',
  },
  { stands: '官鬼', words: '丈夫 老公 男友 男朋友 未婚夫 上司 老板 领导 官员' },
  { stands: '妻财', words: '妻子 老婆 太太 女友 女朋友 未婚妻 保姆 员工 下属 妻' },
  { stands: '兄弟', words: '哥哥 弟弟 姐姐 妹妹 兄弟 姐妹 兄 弟 哥 姐 妹' },
  { stands: '应', words: '朋友 同事 同学 客户 对方 别人 邻居' },
]

export interface Matter {
  kind: MatterKind
  /** The word by which it was recognised. */
  keyword: string
  stands: Stands
  /** The word for the person asked about, when it isn't the one who asks. */
  person: string
  /** It is that person who looks for a partner. */
  isAskedForPerson?: boolean
  /** Whether to leave is asked, or whether one has to. */
  isParting?: boolean
  /** How long somebody has been ill, when the words tell. */
  since: 'recent' | 'long' | ''
}

function personIn(matter: string) {
  for (const { stands, words } of people) {
    const word = words.split(' ').find((each) => matter.includes(each))
    if (word) return { stands, word }
  }
  return undefined
}

function findKind(matter: string) {
  const common = findMatter(matter)
  // Whoever sells a house asks for its price, not whether it is good to live in.
  if (common?.kind === '家宅' && /[卖售]|脱手|转让/.test(matter)) return { ...common, kind: '财运' as const }
  if (common) return common
  for (const kind of ['文书', '平安'] as const) {
    const [word] = ownWords[kind].exec(matter) ?? []
    if (word) return { kind, word }
  }
  return undefined
}

/** Where the common reader hears another word of the question, or none: a visa isn't asked for the journey's luck. */
const askedFor: Partial<Record<QuestionKind, Exclude<MatterKind, '问人' | ''>>> = {
  求财: '财运',
  生意: '财运',
  讨债: '财运',
  借钱: '财运',
  买卖: '财运',
  文书: '文书',
  消息: '文书',
  见人: '见人',
  行人: '行人',
  工作: '工作',
  考试: '考试',
  感情: '婚姻',
  外遇: '婚姻',
  运势: '平安',
  离职: '工作',
  合作: '合作',
  买房: '家宅',
  住宅: '家宅',
  失物: '失物',
  走失: '失物',
  出行: '出行',
  比赛: '比赛',
  官司: '官非',
  疾病: '疾病',
  孕育: '孕育',
  天气: '天气',
}

function findAsked(text: string) {
  const found = findKind(text)
  const asked = readQuestion(text)
  const kind = asked && askedFor[asked.kind]
  return kind && kind !== found?.kind ? { kind, word: found?.word ?? '' } : found
}

/** A lost animal stays with 子孙: 妻财 stands for things alone. */
const lostAnimalIn = (matter: string) => {
  const [word] = /宠物|[猫狗鸟兔龟](?![粮绳链窝牌])/.exec(matter) ?? []
  return word ? { stands: '子孙' as const, word } : undefined
}

const sinceOf = (matter: string) =>
  /近病|新病|刚|突然|昨|今早|感冒/.test(matter)
    ? 'recent'
    : /久病|慢性|多年|老毛病|长年|旧病/.test(matter)
      ? 'long'
      : ''

/** Whoever sues or is sued by somebody asks for himself: the other one's strength is no help. */
const opponent =
  /(起诉|控告|(?<![转报劝警])告)我|被.{1,6}(起诉|告了|告上)|[跟和与].{1,6}(打?官司|仲裁|打架|纠纷)/

export function readMatter(text: string, gender: LiuyaoGender): Matter {
  const since = sinceOf(text)
  const found = findAsked(text)
  const somebody = opponent.test(text) ? undefined : personIn(text)
  if (!found)
    return somebody
      ? { kind: '问人', keyword: somebody.word, stands: somebody.stands, person: somebody.word, since }
      : { kind: '', keyword: '', stands: '世', person: '', since }
  const { kind, word } = found
  const { stands, isAboutSomebody } = rules[kind]
  const named = isAboutSomebody ? somebody : kind === '失物' ? lostAnimalIn(text) : undefined
  return {
    kind,
    keyword: word,
    ...(kind === '婚姻'
      ? matchOf(text, gender)
      : { stands: named?.stands ?? stands, person: named?.word ?? '' }),
    isParting: isAboutParting(text) || readQuestion(text)?.kind === '离职',
    since,
  }
}
