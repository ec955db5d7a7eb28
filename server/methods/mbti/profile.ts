import {
  mbtiTemperamentGroups,
  mbtiTypeNames,
  type MbtiProfile,
  type MbtiType,
} from '../../../contracts/mbti.ts'
import { pairFit } from './pair-fit.ts'
import { letterNames, scales } from './scales.ts'
import { typeTexts } from './type-texts.ts'

const groupDescriptions: Record<string, string> = {
  NT: '先问为什么，再问还能怎样。尊重本事多过尊重头衔，讨厌白费的力气。',
  NF: '在意一件事对人有什么意义，总在找更像自己的活法，也愿意陪别人找。',
  SJ: '相信日子是一天天守出来的。记得住旧例，担得起分内的事，让大家有个依靠。',
  SP: '活在手边这一刻，信自己试过的。事情越临时，身手越好。',
}

const functionNames: Record<string, string> = {
  Se: '外倾实感',
  Si: '内倾实感',
  Ne: '外倾直觉',
  Ni: '内倾直觉',
  Te: '外倾思考',
  Ti: '内倾思考',
  Fe: '外倾情感',
  Fi: '内倾情感',
}

const roles = ['主导', '辅助', '第三', '第四']

const opposite: Record<string, string> = { S: 'N', N: 'S', T: 'F', F: 'T' }

/** The four functions, the strongest first: "Ni Te Fi Se" for INTJ. */
function functionsOf(type: MbtiType): string[] {
  const [attitude, perceiving, judging, outward] = type
  const [outer, inner] = outward === 'J' ? [judging!, perceiving!] : [perceiving!, judging!]
  const [first, second, toward, back] = attitude === 'E' ? [outer, inner, 'e', 'i'] : [inner, outer, 'i', 'e']
  return [first + toward, second + back, opposite[second]! + toward, opposite[first]! + back]
}

/** All types as partners, the best first. */
const partnersOf = (type: MbtiType) =>
  mbtiTemperamentGroups
    .flatMap(({ types }) => [...types])
    .map((code) => ({ code, name: mbtiTypeNames[code], score: pairFit(type, code).score }))
    .sort((one, other) => other.score - one.score)

export function profileOf(type: MbtiType): MbtiProfile {
  const texts = typeTexts[type]
  const group = mbtiTemperamentGroups.find(({ types }) => types.some((code) => code === type))!
  const partners = partnersOf(type)
  return {
    ...texts,
    code: type,
    name: mbtiTypeNames[type],
    groupName: group.name,
    groupDesc: groupDescriptions[group.key]!,
    color: group.color,
    letters: scales.map(({ left, right }, place) => {
      const letter = type[place] === left ? left : right
      return { letter, name: letterNames[letter], desc: texts.letters[place]! }
    }),
    functions: functionsOf(type).map((key, place) => ({
      key,
      role: roles[place]!,
      name: functionNames[key]!,
      inType: texts.functions[place]!,
    })),
    bestMatches: partners.slice(0, 4),
    challengeMatches: partners.slice(-3).reverse(),
  }
}
