import type { BaziPairReadings, LingshuResult } from '../../../../contracts/bazi/assist.ts'
import { ofGrownUps, say } from '../../../classics/listener.ts'
import type { Told, ToldReadings } from '../assist.ts'
import { beforeCharacter, lifeListener, type BaziCast } from '../cast.ts'
import { hasMinor, pairListener, pairWord } from '../pair-words.ts'
import { gridLines, lifeNumbers, numberFamilies } from '../life-numbers.ts'

const masters = [11, 22, 33]

const digitsOf = (...numbers: number[]) => [...numbers.join('')].map(Number)
const sumOf = (digits: number[]) => digits.reduce((sum, digit) => sum + digit, 0)

/** Adds up digits until one is left. A master number on the way stays as it is. */
function reduce(digits: number[]): { number: number; steps: string[] } {
  const steps: string[] = []
  let number = sumOf(digits)
  steps.push(`${digits.join('+')}=${number}`)
  while (number > 9 && !masters.includes(number)) {
    const next = digitsOf(number)
    number = sumOf(next)
    steps.push(`${next.join('+')}=${number}`)
  }
  return { number, steps }
}

const baseOf = (number: number) => (number > 9 ? sumOf(digitsOf(number)) : number)

function readingOf(cast: BaziCast): Told<LingshuResult> {
  const { birth } = cast
  const digits = digitsOf(birth.year, birth.month, birth.day)
  const { number, steps } = reduce(digits)
  const { title, keywords, character, work, love, task } = lifeNumbers[number]!
  const listener = lifeListener(cast)
  const counts = Array.from({ length: 9 }, (_, at) => digits.filter((digit) => digit === at + 1).length)
  return {
    lifePathNumber: number,
    derivation: steps.join('，'),
    title,
    birthdayNumber: reduce(digitsOf(birth.day)).number,
    counts,
    missingNumbers: counts.flatMap((count, at) => (count ? [] : [at + 1])),
    lines: gridLines
      .filter(([numbers]) => [...numbers].every((digit) => counts[Number(digit) - 1]))
      .map(([numbers, name, text]) => ({ numbers, name, text: say(listener, text) })),
    keywords,
    sections: [
      { title: '性格', text: say(listener, beforeCharacter(cast), character) },
      { title: '事业', text: say(listener, ofGrownUps(work)) },
      { title: '感情', text: say(listener, ofGrownUps(love, 71)) },
      { title: '功课', text: say(listener, { text: task, child: `长大以后，${task}`, youth: task }) },
    ],
  }
}

export const compute = (cast: BaziCast): ToldReadings => ({ lingshuResult: readingOf(cast) })

const familyOf = (number: number) => numberFamilies.find(({ numbers }) => numbers.includes(baseOf(number)))!

function character(one: LingshuResult, other: LingshuResult) {
  const [first, second] = [one.lifePathNumber, other.lifePathNumber]
  if (baseOf(first) === baseOf(second))
    return { score: 80, text: `两人的生命数都是${baseOf(first)}，彼此一看就懂，短处也一样，要互相提醒。` }
  const [family, otherFamily] = [familyOf(first), familyOf(second)]
  if (family === otherFamily) return { score: 90, text: `两人都${family.shared}，相处不费力。` }
  return {
    score: 55,
    text: `你${family.shared}，对方${otherFamily.shared}，在意的不同，要多问一句。`,
  }
}

/** Digits that one lacks and the other brings along. */
function complement(one: LingshuResult, other: LingshuResult) {
  const brought = (from: LingshuResult, to: LingshuResult) =>
    to.missingNumbers.filter((digit) => from.counts[digit - 1])
  const [given, received] = [brought(one, other), brought(other, one)]
  const missing = one.missingNumbers.length + other.missingNumbers.length
  const share = missing ? (given.length + received.length) / missing : 1
  const list = (numbers: number[]) => (numbers.length ? numbers.join('、') : '无')
  return {
    score: Math.round(55 + share * 40),
    text: `你能补上对方缺少的数字：${list(given)}；对方能补上你缺少的：${list(received)}。`,
  }
}

export function pair(cast: BaziCast, other: BaziCast): Partial<Told<BaziPairReadings>> {
  const [own, others] = [readingOf(cast), readingOf(other)]
  const listener = pairListener(cast, other)
  const sections = [
    { key: 'character', title: '性格相处', ...character(own, others) },
    { key: 'complement', title: '数字互补', ...complement(own, others) },
  ].map((section) => ({ ...section, text: say(listener, section.text) }))
  const score = Math.round((sections[0]!.score * 2 + sections[1]!.score) / 3)
  const [love, otherLove] = [own, others].map(({ lifePathNumber }) => lifeNumbers[lifePathNumber]!.love)
  const isLoveTold = !hasMinor(cast, other)
  const loves = (title: string) =>
    love === otherLove ? `两人的${title}相同：${love}` : `你的${title}：${love}\n对方的${title}：${otherLove}`
  return {
    vsLingshuResult: others,
    vsLingshuCompat: {
      score,
      label: pairWord(score),
      sections,
      love: isLoveTold
        ? { title: '爱情配对', text: say(listener, `${own.title}遇上${others.title}。\n${loves('心思')}`) }
        : null,
    },
    lovePhilosophy: say(listener, isLoveTold ? loves('恋爱观') : ''),
  }
}
