import type { NamingCandidate, PartRule } from '../../../contracts/naming/proposals.ts'
import type { Judged } from '../judgement/judged.ts'
import { senseOf } from './given-chars.ts'
import { charsOf, textOf, type NameChar } from './name.ts'
import { poemLines } from './poem-lines.ts'
import type { ScoredName } from './proposals.ts'
import { levelOf, soundOf, toneNames } from './sound.ts'
import { animalOf, fitOf } from './zodiac.ts'

const poemOf = new Map(poemLines.map((line) => [line.name, line]))

function reasonOf({ char, element }: NameChar, { useful }: Judged): string {
  const tag = useful.tags[element]!
  const help =
    tag === '用' || tag === '喜' ? '，正是命中所喜' : tag === '忌' || tag === '仇' ? '，不合命中所喜' : ''
  const sense = senseOf.get(char)
  return `${char}：${sense ? `${sense}，` : ''}五行属${element}${help}`
}

function soundReason(chars: readonly NameChar[]): string {
  const { score, issues } = soundOf(chars)
  const tones = chars.map(({ tone }) => toneNames[tone]).join('、')
  const levels = chars.map(levelOf).join('')
  const praise = new Set(levels).size > 1 ? '起伏有致，叫得响亮' : '念着顺口'
  return `音：${tones}（${levels}），${score < 90 && issues[0] ? issues[0] : praise}`
}

const partsText = ({ radicals, reason }: PartRule) => `带“${radicals.join('')}”，${reason}`

/** What a character's parts mean to the animal: a line for each that has any. */
function zodiacLines(chars: readonly NameChar[], branch: string): string[] {
  return chars.flatMap((char) => {
    const { good, bad } = fitOf(char, branch)
    const lines = [
      ...good.map((rule) => `${char.char}（宜）：${partsText(rule)}`),
      ...bad.map((rule) => `${char.char}（忌）：${partsText(rule)}`),
    ]
    return lines.length ? lines : [`${char.char}：与属${animalOf(branch)}无冲无碍`]
  })
}

/** With the reasons for it. `isWhole` puts the surname before the name. */
export function candidateOf(name: ScoredName, judged: Judged, { isWhole = false } = {}): NamingCandidate {
  const { given, parts, score } = name
  const shown = isWhole ? charsOf(name) : given
  const poem = poemOf.get(textOf(given))
  return {
    name: textOf(shown),
    pinyin: shown.map(({ reading }) => reading),
    score: Math.round(score),
    wuxing: shown.map(({ element }) => element),
    kangxi: shown.map(({ kangxi }) => kangxi),
    breakdown: Object.fromEntries(Object.entries(parts).map(([part, value]) => [part, Math.round(value)])),
    reasons: [...given.map((char) => reasonOf(char, judged)), soundReason(charsOf(name))],
    zodiacDetails: zodiacLines(given, judged.pillars.year[1]!),
    poetrySource: poem ? { poem: poem.line, source: poem.title, author: poem.author } : null,
    from: '',
    chars: given.map(({ char }) => char),
    tabooWarnings: [],
  }
}
