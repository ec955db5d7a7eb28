import type { NameChar } from './name.ts'

export const toneNames = ['轻声', '阴平', '阳平', '上声', '去声']

/** 平 for the first two tones, 仄 for the others. */
export const levelOf = ({ tone }: Pick<NameChar, 'tone'>): '平' | '仄' => (tone < 3 ? '平' : '仄')

export interface SoundReading {
  score: number
  /** What takes points off, the heaviest first. */
  issues: string[]
}

type Spoken = Pick<NameChar, 'char' | 'initial' | 'final' | 'tone'>

/** The letter i is three sounds: that of 知 and that of 思 rhyme neither with 启 nor with each other. */
const rhymeOf = ({ initial, final }: Spoken): string => {
  if (final !== 'i') return final
  return /^(zh|ch|sh|r)$/.test(initial) ? '知' : /^[zcs]$/.test(initial) ? '思' : final
}

/** How a whole name sounds when it is called. */
export function soundOf(chars: readonly Spoken[]): SoundReading {
  const faults: [points: number, issue: string][] = []
  const pairs = chars
    .slice(1)
    .map((next, at) => [chars[at]!, next] as const)
    .filter(([one, next]) => one.char !== next.char)
  const called = ([one, next]: readonly [Spoken, Spoken]) => `“${one.char}”和“${next.char}”`
  const [first] = chars
  if (chars.length > 2 && chars.every(({ tone }) => tone === first!.tone)) {
    faults.push([25, `每个字都是${toneNames[first!.tone]}，念起来没有起伏`])
  } else {
    for (const pair of pairs) {
      if (pair[0].tone !== pair[1].tone) continue
      if (pair[0].tone === 3) faults.push([12, `${called(pair)}都是上声，连读会变调`])
      else faults.push([8, `${called(pair)}都是${toneNames[pair[0].tone]}`])
    }
  }
  for (const pair of pairs) {
    if (pair[0].initial && pair[0].initial === pair[1].initial)
      faults.push([12, `${called(pair)}声母相同，念快了容易含混`])
    if (rhymeOf(pair[0]) === rhymeOf(pair[1])) faults.push([12, `${called(pair)}韵母相同，念快了容易含混`])
  }
  const levels = new Set(chars.map(levelOf))
  if (levels.size === 1) faults.push([8, `全是${[...levels][0]}声，少了平仄相间`])
  if (levelOf(chars.at(-1)!) === '仄') faults.push([3, `末字“${chars.at(-1)!.char}”是仄声，收得短促`])
  return {
    score: Math.max(0, 98 - faults.reduce((sum, [points]) => sum + points, 0)),
    issues: faults.sort(([one], [other]) => other - one).map(([, issue]) => issue),
  }
}
