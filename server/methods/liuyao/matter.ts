import type { LiuyaoGender } from '../../../contracts/liuyao.ts'
import type { QuestionKind } from '../../../contracts/answer.ts'
import { chapters, type Chapter } from '../../classics/chapters.ts'
import type { Relative } from '../../classics/hexagram-layout.ts'
import { isWomanCalled, nameOf, roleIn, type Named, type Role, type Who } from '../../questions/people.ts'
import { tellingWord, type Question } from '../../questions/question.ts'

/** What stands for a matter in a hexagram (用神). */

/** 世 is who asks, 应 the other side. */
export type Stands = Relative | '世' | '应'

/** 问人: how somebody fares. "": nothing was asked, or nothing that has rules of its own. */
export type MatterKind = Chapter | '文书' | '平安' | '问人' | ''

interface Rule {
  /** For whom or what no other word speaks. */
  stands: Stands
  /** The line of whoever the matter is about counts instead. */
  isAboutSomebody?: boolean
}

const rules: Record<MatterKind, Rule> = {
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
  问人: { stands: '应', isAboutSomebody: true },
  '': { stands: '世' },
}

/** This method has a line for papers, and looks at the money where the old books look at the bargain. */
const ownKinds: Partial<Record<QuestionKind, MatterKind>> = {
  买卖: '财运',
  文书: '文书',
  消息: '文书',
  运势: '平安',
}

const kindOf = ({ kind, who }: Question): MatterKind =>
  ownKinds[kind] ?? chapters[kind] ?? (kind === '家人' ? '平安' : who === '己' ? '' : '问人')

const womanOf = (gender: LiuyaoGender) => (gender ? gender === 'female' : undefined)

const partnerOf = (isWoman: boolean | undefined): Stands =>
  isWoman === undefined ? '应' : isWoman ? '官鬼' : '妻财'

const lines: Record<Who, Stands> = {
  己: '世',
  子: '子孙',
  女: '子孙',
  宠: '子孙',
  父: '父母',
  母: '父母',
  祖: '父母',
  偶: '应',
  亲: '兄弟',
  友: '应',
}

/** Where the word tells more than whether it is a relative or not. */
const finerLines: [words: RegExp, stands: Stands][] = [
  [/侄|外甥|女婿|儿媳/, '子孙'],
  [/嫂|弟媳|弟妹/, '妻财'],
  // A husband's brothers and sisters are called by the names of uncles and aunts.
  [/(?:叔|姑|大伯)[子姐哥]/, '官鬼'],
  [/[叔伯舅姨姑](?![子姐哥])|婶|舅妈/, '父母'],
]

const ofRole: Record<Role, Stands> = {
  上司: '官鬼',
  师长: '父母',
  学生: '子孙',
  下属: '妻财',
  兄弟: '兄弟',
}

/** The line of whoever the matter is about, and how he is called; undefined for who asks. */
function lineOf(question: Question, typed: string, gender: LiuyaoGender) {
  const { who } = question
  // Who is met or waited for is somebody else, also when only his place is named.
  if (who === '友' || who === '己') {
    const found = roleIn(question.people.find((each) => each.who === who)?.word ?? typed)
    if (found) return { stands: ofRole[found.role], person: found.word }
    if (who === '己') return undefined
  }
  const person = nameOf(question)
  const isHer = isWomanCalled(person)
  const isWoman = isHer === undefined ? womanOf(gender) : !isHer
  return {
    stands:
      (who === '亲' && finerLines.find(([words]) => words.test(person))?.[1]) ||
      (who === '偶' ? partnerOf(isWoman) : lines[who]),
    person,
  }
}

export interface Matter {
  kind: MatterKind
  /** The word by which it was recognised; "" when it took several. */
  keyword: string
  stands: Stands
  /** The word for the person asked about, when it isn't the one who asks. */
  person: string
  /** Somebody else's: what holds the asker back says little. */
  isOthers?: boolean
  /** It is that person who looks for a partner. */
  isAskedForPerson?: boolean
  /** Whether to leave is asked, or whether one has to. */
  isParting?: boolean
  /** How long somebody has been ill, when the words tell. */
  since: 'recent' | 'long' | ''
}

/** A partner who is named stands for himself, whoever asks. When both sides are named, who asks decides. */
function partnerIn(people: readonly Named[]) {
  const [partner, ...more] = people.filter(
    ({ who, word }) => who === '偶' && isWomanCalled(word) !== undefined,
  )
  return partner && !more.length
    ? { stands: partnerOf(!isWomanCalled(partner.word)), person: partner.word }
    : undefined
}

/** Who asks for a relative asks as that one's family: 妻财 for a son's match, 官鬼 for a daughter's. */
function matchOf(
  { who, people }: Question,
  gender: LiuyaoGender,
): Pick<Matter, 'stands' | 'person' | 'isAskedForPerson'> {
  const partner = partnerIn(people)
  if (partner) return partner
  const relative = people.find((each) => each.who === who && who !== '偶')
  const isHer = relative && isWomanCalled(relative.word)
  if (relative && isHer !== undefined)
    return { stands: partnerOf(isHer), person: relative.word, isAskedForPerson: true }
  return { stands: partnerOf(womanOf(gender)), person: '' }
}

const sinceOf = (typed: string) =>
  /近病|新病|刚|突然|昨|今早|感冒/.test(typed)
    ? 'recent'
    : /久病|慢性|多年|老毛病|长年|旧病/.test(typed)
      ? 'long'
      : ''

export function readMatter(question: Question | undefined, typed: string, gender: LiuyaoGender): Matter {
  const since = sinceOf(typed)
  if (!question) return { kind: '', keyword: '', stands: '世', person: '', since }
  const kind = kindOf(question)
  const { stands, isAboutSomebody } = rules[kind]
  const isOthers = question.who !== '己'
  const somebody =
    // An animal is no thing: 妻财 stands for those alone.
    (isAboutSomebody && (isOthers || kind === '见人' || kind === '行人')) || question.kind === '走失'
      ? lineOf(question, typed, gender)
      : undefined
  return {
    kind,
    keyword: tellingWord(typed, question.kind),
    ...(kind === '婚姻' ? matchOf(question, gender) : (somebody ?? { stands, person: '' })),
    isOthers,
    isParting: question.isAboutParting,
    since,
  }
}
