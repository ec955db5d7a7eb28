import { plainText, readWords } from './features.ts'

/** Whose matter it is: 己 for who asks, else a relative, a friend (友) or an animal (宠). */
export type Who = '己' | '子' | '女' | '父' | '母' | '祖' | '偶' | '亲' | '友' | '宠'

/** Somebody whom a question names. */
export interface Named {
  who: Who
  /** As typed. */
  word: string
}

const mark = '某'

/** Words such as 爸妈 and 小朋友 stand with their like only. */
const family: Record<string, Who> = {
  父母: '父',
  手足: '亲',
  旁亲: '亲',
  祖辈: '祖',
  儿辈: '子',
  女辈: '女',
  孙辈: '子',
}

/** Whom one knows by what he is to one. */
export type Role = '上司' | '师长' | '学生' | '下属' | '兄弟'

const roles: [role: Role, words: RegExp][] = [
  ['上司', /老板(?!娘)|领导|上司|经理|主管|总监/],
  ['师长', /老师|师父|师傅|导师|班主任|教练/],
  ['学生', /学生|徒弟/],
  ['下属', /员工|下属|手下|保姆/],
  ['兄弟', /兄弟/],
]

export function roleIn(text: string): { role: Role; word: string } | undefined {
  for (const [role, words] of roles) {
    const [word] = words.exec(text) ?? []
    if (word) return { role, word }
  }
  return undefined
}

/**
 * Who is ill, where nobody is named but by his role. 己 beside a boss who lets one stay at home, a coach who tells one
 * what is wrong, and a master whom one addresses.
 */
export function patientIn(text: string): Named | undefined {
  const word = roleIn(text)?.word
  if (!word) return undefined
  const isBystander = new RegExp(`${word}(.{0,2}[说讲让叫批准给帮]|[,，好您你]|.*我)|我的(?!${word})|自己`)
  return { who: isBystander.test(text) ? '己' : '友', word }
}

/** In the order of the text, 我 among them, but not the 我 of 我妈 or 我家老二. */
export function peopleIn(typed: string): Named[] {
  const words = [...readWords(plainText(typed))].filter(({ word }) => !/^[的家们]$/.test(word))
  const named = words.map(({ word, senses }): Named | undefined => {
    const sense = senses.find((each) => each.startsWith(mark))
    const who = sense ? (sense.slice(mark.length) as Who) : senses.map((each) => family[each]).find(Boolean)
    return who && { who, word }
  })
  return named.filter((person, at) => person && (person.who !== '己' || !named[at + 1])) as Named[]
}

const usualNames: Record<Who, string> = {
  己: '你',
  子: '孩子',
  女: '女儿',
  宠: '宠物',
  父: '父亲',
  母: '母亲',
  祖: '长辈',
  偶: '伴侣',
  亲: '亲人',
  友: '对方',
}

/** How an answer calls whose matter it is: as typed, and 你 for who asks. */
export const nameOf = ({ who, people }: { who: Who; people: readonly Named[] }): string =>
  people.find((person) => person.who === who)?.word.replace('我', '你') ?? usualNames[who]

/** Friends and strangers are often the other side of a matter, relatives stand on that of the asker. */
export const isOfFamily = (who: Who): boolean => '子女父母祖偶亲'.includes(who)

const female = /[姐妹姑姨婶嫂妈娘奶婆嬷媳妻妮]$|女(?!婿)|囡|丫头|千金|太太|媳妇|姥姥|妻子|妈子/
const male = /[哥弟叔伯舅爸爹父爷公夫婿]$|男|儿子|孙子|侄[子儿]|小子|姥爷|爷子|先生/

/** Whether a word names a woman; undefined for 孩子 or 对象. */
export const isWomanCalled = (word: string): boolean | undefined =>
  female.test(word) || (male.test(word) ? false : undefined)
