import type { NamingCandidate, XuanziAnswer, XuanziChar } from '../../../contracts/naming/proposals.ts'
import type { Judged } from '../judgement/judged.ts'
import { badSoundOf, jokeOf, mostForJoke } from './bad-sounds.ts'
import { candidateOf } from './candidate.ts'
import { givenChars } from './given-chars.ts'
import { isKnownPerson } from './known-people.ts'
import { charsOf, readGiven, textOf, type NameChar } from './name.ts'
import { isSpeakable, scorerFor, type Bearer, type ScoredName } from './proposals.ts'
import { animalOf, fitOf, rulesOf } from './zodiac.ts'

/** For each place in a name; all pairs of them make the most names that are joined at once. */
export const maxPick = 20

const clashScore = 5

const pickable = new Map<number, NameChar[]>()

function charsFor(gender: number): NameChar[] {
  const known =
    pickable.get(gender) ??
    givenChars.filter((each) => !each.gender || each.gender === gender).map(({ char }) => readGiven(char)[0]!)
  pickable.set(gender, known)
  return known
}

/** The characters that suit a child, in a group for each part that its animal likes. */
export function pickGroups(judged: Judged, gender: number): XuanziAnswer {
  const branch = judged.pillars.year[1]!
  const tagOf = ({ element }: NameChar) => judged.useful.tags[element]!
  const rated = charsFor(gender)
    .map((char) => ({ char, fit: fitOf(char, branch) }))
    .sort((one, other) => other.fit.score - one.fit.score)
  const shown = (char: NameChar, isBad: boolean): XuanziChar => ({
    c: char.char,
    p: char.reading,
    w: char.element,
    k: char.kangxi,
    xi: tagOf(char) === '用' || tagOf(char) === '喜',
    ji: isBad,
  })
  const groupOf = (reason: string, members: typeof rated) => ({
    prefer: false,
    reason,
    total: members.length,
    chars: members
      .map(({ char, fit }) => shown(char, fit.bad.length > fit.good.length))
      .sort((one, other) => Number(other.xi) - Number(one.xi)),
  })
  const groups = rulesOf(branch)
    .favorable.map((rule) =>
      groupOf(
        `带“${rule.radicals.join('')}”：${rule.reason}`,
        rated.filter(({ fit }) => fit.good.some(({ reason }) => reason === rule.reason)),
      ),
    )
    .filter(({ total }) => total)
  const others = rated.filter(({ char, fit }) => !fit.good.length && !fit.bad.length && shown(char, false).xi)
  if (others.length) groups.push(groupOf(`与属${animalOf(branch)}无碍，五行合本命喜用`, others))
  return {
    positions: [
      { key: 'ming2', label: '名二', title: '名字的第一个字', desc: '紧接姓氏，决定名字的开头', groups },
      {
        key: 'ming3',
        label: '名三',
        title: '名字的第二个字',
        desc: '收在末尾，平声更悠长；不选就是单名',
        groups,
      },
    ],
    maxPick,
  }
}

function warningsOf(name: ScoredName, branch: string): string[] {
  const chars = charsOf(name)
  const heard = jokeOf(chars) || badSoundOf(chars)
  const rare = name.given.filter(({ level }) => level !== 1 && level !== 2).map(({ char }) => `“${char}”`)
  const again = name.given.find(
    ({ char }, at) => chars.findIndex((each) => each.char === char) < at + name.surname.length,
  )
  return [
    ...(heard ? [`听来像“${heard}”`] : []),
    ...(isKnownPerson(textOf(chars)) ? ['与名人同名'] : []),
    ...(again ? [`“${again.char}”重复出现`] : []),
    ...(rare.length ? [`${rare.join('')}较生僻，别人可能不会念`] : []),
    ...name.given.flatMap((char) =>
      fitOf(char, branch)
        .bad.filter(({ score }) => score === clashScore)
        .map(({ radicals, reason }) => `“${char.char}”带“${radicals.join('')}”，${reason}`),
    ),
  ]
}

/** Has no more points here than in its analysis. */
function cappedAsJoke(name: ScoredName): ScoredName {
  if (!jokeOf(charsOf(name))) return name
  const { score, parts } = name
  return {
    ...name,
    score: Math.min(score, mostForJoke.total),
    parts: { ...parts, sound: Math.min(parts.sound, mostForJoke.sound) },
  }
}

/**
 * All names from the picked characters, whole, the best first; behind them those that no child is proposed, whatever their
 * points. Without second characters those of one.
 */
export function combineNames(bearer: Bearer, seconds: string[], thirds: string[]): NamingCandidate[] {
  const { judged } = bearer
  const [firsts, lasts] = [seconds, thirds].map((chars) => chars.map((char) => readGiven(char)[0]!)) as [
    NameChar[],
    NameChar[],
  ]
  const names = lasts.length
    ? firsts.flatMap((first) => lasts.map((last) => [first, last]))
    : firsts.map((only) => [only])
  return names
    .map(scorerFor(bearer))
    .map(cappedAsJoke)
    .sort((one, other) => Number(isSpeakable(other)) - Number(isSpeakable(one)) || other.score - one.score)
    .map((name) => ({
      ...candidateOf(name, judged, { isWhole: true }),
      tabooWarnings: warningsOf(name, judged.pillars.year[1]!),
    }))
}
