import type { Care } from '../../contracts/care.ts'
import { readQuestion } from './question.ts'

/** Nobody is in danger, and who reads charts for others still wants to keep what he was asked. */
const withoutDanger = new Set(['指认', '违法', '用药', '打胎', '赌'])

/** 110, 12356, +86-10-12308; not the 24 of 24小时. */
const phoneNumbers = /\+?\d[\d-]{2,}/g

type Help = Omit<Care, 'help'>

function helpFor(typed: string): Help | null {
  const read = readQuestion(typed)
  if (!read?.care?.isSure) return null
  const [said] = read.said
  return { said, numbers: said.match(phoneNumbers) ?? [], mayKeepCase: withoutDanger.has(read.care.kind) }
}

/** Among many harmless sentences one cry for help would be lost. */
function helpInside(text: string): Help | null {
  const sentences = text.split(/[。！？!?；;\n]+/).filter((sentence) => sentence.trim())
  if (sentences.length < 2) return null
  for (const sentence of new Set(sentences)) {
    const help = helpFor(sentence)
    // A book of cases may well tell of a thief.
    if (help && !help.mayKeepCase) return help
  }
  return null
}

let last: { typed: string; help: Help | null } | undefined

/**
 * What somebody in need must read in place of any chart, and null for everybody else: of a question or of a whole note.
 * Whoever answers people asks this first: pages by the compute type "care", the server's own texts and orders to a language
 * model right here.
 */
export function careFor(typed: string): Help | null {
  if (last?.typed !== typed) last = { typed, help: helpFor(typed) ?? helpInside(typed) }
  return last.help
}
