import type { HaomaResult, NumberDisease, PairLevel } from '@contracts/naming/numbers'

/** Puts the parallel lists of an answer together, so that each star is told once. */

export type StarTone = 'good' | 'bad' | 'calm'

/** 伏位 only waits: it is neither green nor red, whatever the answer calls it. */
export const toneOf = (star: string, nature: string): StarTone =>
  star === '伏位' || !['ji', 'xi'].includes(nature) ? 'calm' : nature === 'ji' ? 'good' : 'bad'

export interface StarCount {
  name: string
  count: number
  /** Of the largest count. */
  pct: number
  tone: StarTone
}

/** The largest count first. */
export function countStars({ groupsShenCnt }: Pick<HaomaResult, 'groupsShenCnt'>): StarCount[] {
  const counts = Object.entries(groupsShenCnt).sort(([, one], [, other]) => other - one)
  const most = Math.max(1, ...counts.map(([, count]) => count))
  return counts.map(([name, count]) => ({
    name,
    count,
    pct: Math.round((count / most) * 100),
    tone: toneOf(name, ['生气', '天医', '延年'].includes(name) ? 'ji' : 'xi'),
  }))
}

export interface MergedLevel extends PairLevel {
  repeat: number
  /** The same pair read backwards, which is as strong. */
  mirror: string
  stars: string
}

const backwards = (pair: string) => [...pair].reverse().join('')

export function mergeLevels(levels: readonly PairLevel[]): MergedLevel[] {
  const merged = new Map<string, MergedLevel>()
  for (const each of levels) {
    const level = each.level || 4
    const mirror = backwards(each.pair)
    const key = `${[each.pair, mirror].sort().join('/')}|${level}`
    const known = merged.get(key)
    if (known) known.repeat += 1
    else
      merged.set(key, {
        ...each,
        repeat: 1,
        mirror: mirror === each.pair ? '' : mirror,
        stars: '★'.repeat(5 - level) + '☆'.repeat(level - 1),
      })
  }
  return [...merged.values()]
}

export interface LabelledText {
  label: string
  text: string
}

/** "财运：来得正" in two, when the label is short. */
export function splitLabel(text: string): LabelledText {
  const [, label = '', rest = text] = /^([\u4e00-\u9fa5A-Za-z/]{1,6})[：:](.+)/.exec(text) ?? []
  return { label, text: rest }
}

export interface StarReading {
  name: string
  type: string
  count: number
  tone: StarTone
  levels: MergedLevel[]
  texts: LabelledText[]
  combos: HaomaResult['combos']
}

export function readStars(result: HaomaResult): StarReading[] {
  const placed = new Set<string>()
  return result.results.map((texts, at) => {
    const name = result.resultsShen[at] ?? ''
    const combos = result.combos.filter(({ fields }) => {
      if (!fields.startsWith(name) || placed.has(fields)) return false
      placed.add(fields)
      return true
    })
    return {
      name,
      combos,
      texts: texts.map(splitLabel),
      type: result.resultsShenType[at] ?? '',
      count: result.groupsShenCnt[name] ?? 1,
      tone: toneOf(name, result.resultsJx[at] === 'ji' ? 'ji' : 'xi'),
      levels: mergeLevels(result.levels.filter(({ field }) => field === name)),
    }
  })
}

export function mergeDiseases(diseases: readonly NumberDisease[]): (NumberDisease & { repeat: number })[] {
  const merged = new Map<string, NumberDisease & { repeat: number }>()
  for (const each of diseases) {
    const key = `${each.combo}|${each.disease}`
    merged.set(key, { ...each, ...merged.get(key), repeat: (merged.get(key)?.repeat ?? 0) + 1 })
  }
  return [...merged.values()]
}
