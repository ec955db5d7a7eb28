import type { LunduanV3Result, LunduanSection } from '../../../contracts/bazi/lunduan.ts'
import { stemElement } from '../../calendar/ganzhi.ts'
import { wordingFor, type Line } from '../../classics/listener.ts'
import { classicSections } from './classics.ts'
import { currentPeriod, isChild, isRetired, listenerIn, type Judged } from './judged.ts'
import { currentLuckLine, luckReadings, yearReadings } from './luck.ts'
import { monthVerse } from './month-verse.ts'
import { calledStrength, tellGrade, tellSpecial, tellStrength } from './plain-words.ts'
import { statementsOn, type Statement } from './themes.ts'

/** The judgement as its five reading tabs show it. */

const themes: Partial<Record<Statement['theme'], Line>> = {
  personality: '性格',
  career: '事业',
  wealth: '财运',
  marriage: { text: '婚恋', child: '相处', late: '相处' },
  family: '六亲',
  children: '子女',
  study: '学业',
  health: '健康',
}

/** The chart speaks of a whole life: says which part of it to somebody who stands at one of its ends. */
export function stageNoteAt(age: number | null): string[] {
  if (isChild(age)) return ['年纪还小，事业、钱财和成家说的是长大以后。']
  return isRetired(age) ? ['说的是一生，可以对照走过的路来读。'] : []
}

function themeSections(judged: Judged): LunduanSection[] {
  const statements = statementsOn(judged)
  const listener = listenerIn(judged, judged.nowYear)
  return Object.entries(themes)
    .map(([key, title]) => ({
      key,
      title: wordingFor(listener, title),
      description: '',
      principles: [],
      overview: [],
      items: statements
        .filter(({ theme }) => theme === key)
        .map(({ tone, school = '', text, basis }) => ({
          tone,
          school,
          text,
          basis,
          topic: '',
          reading: null,
          sourceIds: [],
        })),
    }))
    .filter(({ items }) => items.length)
}

/** What can be read without knowing a single term comes first in each line. */
function summaryOf(judged: Judged): string[] {
  const { pillars, pattern, special, useful } = judged
  const day = pillars.day[0]!
  const conditions = [
    pattern.ok.length && `成于${pattern.ok.join('、')}`,
    pattern.bad.length && `破于${pattern.bad.join('、')}`,
    pattern.save.length && `救于${pattern.save.join('、')}`,
  ]
    .filter(Boolean)
    .join('，')
  const { yong, xi, ji, chou } = useful
  return [
    `${tellStrength(judged)}：日主${day}${stemElement(day)}生在${pillars.month[1]}月，${calledStrength(judged)}。`,
    special
      ? `${tellSpecial(special)}。`
      : `${tellGrade(judged)}：${pattern.name}${conditions && `，${conditions}`}。`,
    `多近${yong}、${xi}，少近${ji}、${chou}：用神（最帮你的五行）为${yong}，喜${xi}，忌${ji}，仇${chou}。`,
  ]
}

/** A special pattern is always whole: its name stands where the grade of the common one would. */
function judgementOf({
  root,
  strength,
  pattern,
  special,
  useful,
  pillars,
}: Judged): LunduanV3Result['judgement'] {
  const day = pillars.day[0]!
  const { name, grade, basis, ok, bad, save } = pattern
  const { method, yong, xi, ji, chou } = useful
  const rooted = root.branches.length ? `地支${[...new Set(root.branches)].join('、')}为根` : '地支没有根'
  return {
    root: { level: root.level },
    strength: {
      level: special?.name ?? strength.level,
      // A share says nothing of a chart that runs one way.
      pct: special ? 0 : strength.pct,
      basis: [...strength.basis, `日主${day}属${stemElement(day)}，${rooted}：${root.level}`],
    },
    geju: special
      ? { name, grade: '成格', basis, ok: [], bad: [], save: [] }
      : { name, grade, basis, ok, bad, save },
    special: special && { name: special.name, basis: special.basis },
    yongshen: { method, yong, xi: [xi], ji: [ji], chou, basis: useful.basis },
  }
}

export function readingOf(judged: Judged): LunduanV3Result {
  const day = judged.pillars.day[0]!
  return {
    chart: { dayGan: day, dayWx: stemElement(day) },
    summary: summaryOf(judged),
    currentYunLine: currentLuckLine(judged),
    judgement: judgementOf(judged),
    sections: [...themeSections(judged), ...classicSections(judged)],
    monthVerse: monthVerse(judged),
    dayun: luckReadings(judged),
    currentDayun: currentPeriod(judged)?.pillar ?? '',
    liunian: yearReadings(judged),
  }
}
