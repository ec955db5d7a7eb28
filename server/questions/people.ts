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

/** In the order of the text, 我 among them, but not the 我 of 我妈 or 我家老二. */
export function peopleIn(typed: string): Named[] {
  const words = [...readWords(plainText(typed))].filter(({ word }) => !/^[的家们]$/.test(word))
  const named = words.map(({ word, senses }): Named | undefined => {
    const sense = senses.find((each) => each.startsWith(mark))
    return sense ? { who: sense.slice(mark.length) as Who, word } : undefined
  })
  return named.filter((person, at) => person && (person.who !== '己' || !named[at + 1])) as Named[]
}

const female = /[姐妹姑姨婶嫂妈娘奶婆嬷媳妻妮]$|女(?!婿)|囡|丫头|千金|太太|媳妇|姥姥|妻子|妈子/
const male = /[哥弟叔伯舅爸爹父爷公夫婿]$|男|儿子|孙子|侄[子儿]|小子|姥爷|爷子|先生/

/** Whether a word names a woman; undefined for 孩子 or 对象. */
export const isWomanCalled = (word: string): boolean | undefined =>
  female.test(word) || (male.test(word) ? false : undefined)
