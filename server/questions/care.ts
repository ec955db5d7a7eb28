import type { Care } from '../../contracts/care.ts'
import { readQuestion } from './question.ts'

/** Nobody is in danger, and who reads charts for others still wants to keep what he was asked. */
const withoutDanger = new Set(['指认', '违法', '用药', '打胎', '赌'])

/** 110, 12356, +86-10-12308; not the 24 of 24小时. */
const phoneNumbers = /\+?\d[\d-]{2,}/g

/**
 * What somebody in need must read in place of any chart, and null for everybody else. Whoever answers people asks this
 * first: pages by the compute type "care", the server's own texts and orders to a language model right here.
 */
export function careFor(typed: string): Omit<Care, 'help'> | null {
  const read = readQuestion(typed)
  if (!read?.care?.isSure) return null
  const [said] = read.said
  return { said, numbers: said.match(phoneNumbers) ?? [], mayKeepCase: withoutDanger.has(read.care.kind) }
}

const sentences = /[^。！？!?；;\n]+/g

/**
 * The same for a note and what is asked about it. Notes are read by their sentences, since one cry for help would be lost
 * among many harmless ones, and only for danger: a book of cases may well tell of a thief.
 */
export function careForNote(note: string, question: string): ReturnType<typeof careFor> {
  const asked = careFor(question)
  if (asked) return asked
  for (const [sentence] of note.matchAll(sentences)) {
    const care = careFor(sentence)
    if (care && !care.mayKeepCase) return care
  }
  return null
}
