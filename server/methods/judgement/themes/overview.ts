import { stemElement } from '../../../calendar/ganzhi.ts'
import type { Line } from '../../../classics/listener.ts'
import { gradePillar } from '../grades.ts'
import { isMain, isVisible, lastWorkingAge, weightOf, type Judged } from '../judged.ts'
import { calledStrength, tellGrade, tellSpecial, tellStrength } from '../plain-words.ts'
import type { Draft } from '../themes.ts'
import { climateStemsOf } from '../useful.ts'

/** The chart as a whole: how strong, what it needs, which pattern, and when it gets going. */
export const statements = (judged: Judged): Draft[] => [
  strength(judged),
  usefulElement(judged),
  pattern(judged),
  ...climate(judged),
  ...beginning(judged),
]

function strength(judged: Judged): Draft {
  const { level, basis } = judged.strength
  return {
    theme: 'overview',
    subCategory: 'trend',
    title: calledStrength(judged),
    source: '身强弱',
    basis,
    tone: judged.special
      ? 'zhong'
      : level === '中和' || level === '偏旺'
        ? 'ji'
        : level === '身弱'
          ? 'xiong'
          : 'zhong',
    text: `${tellStrength(judged)}。`,
  }
}

/** An element that is wanted helps as far as it is there. */
function usefulElement(judged: Judged): Draft {
  const { useful, periods, nowYear } = judged
  const { yong, xi, basis } = useful
  const bringer = periods.find(({ pillar, endYear }) => {
    if (endYear < nowYear) return false
    const { stem, main } = gradePillar(judged, pillar, 'luck')
    return stem.tag === '用' || main.tag === '用'
  })
  const common = {
    theme: 'overview',
    subCategory: 'trend',
    title: `用神${yong}`,
    source: '喜忌五行',
  } as const
  if (isVisible(judged, yong))
    return { ...common, tone: 'ji', text: `最需要的${yong}就在明处，关键时候有帮手，${xi}也能出力。`, basis }
  if (isMain(judged, yong) || weightOf(judged, yong))
    return {
      ...common,
      tone: 'zhong',
      text: `最需要的${yong}藏在地支里，机会要自己去找，遇到${xi}也能借力。`,
      basis,
    }
  const isBrought = !!bringer && bringer.startYear <= nowYear
  const awaited =
    bringer && `最需要的${yong}命中不见，要等${bringer.startYear}年起的${bringer.pillar}大运带来`
  return {
    ...common,
    tone: isBrought ? 'zhong' : 'xiong',
    text: bringer
      ? isBrought
        ? `最需要的${yong}命中不见，眼下的${bringer.pillar}大运正好带来，想做的事趁这几年做。`
        : {
            text: `${awaited}，在那之前多攒本事。`,
            late: `${awaited}，在那之前多歇息，不用急。`,
          }
      : `最需要的${yong}命中不见，平时多接近属${yong}、属${xi}的人和事。`,
    basis,
  }
}

function pattern(judged: Judged): Draft {
  const { pattern: found, special } = judged
  const common = { theme: 'destiny', subCategory: 'level', source: '格局详解' } as const
  if (special)
    return {
      ...common,
      tone: 'ji',
      title: special.name,
      text: `${tellSpecial(special)}。`,
      basis: special.basis,
    }
  const { name, grade, basis, ok, bad, save } = found
  return {
    ...common,
    tone: grade === '破格' ? 'xiong' : grade === '平常' ? 'zhong' : 'ji',
    title: name,
    text: `${tellGrade(judged)}。`,
    basis: [...basis, ...ok, ...bad, ...save.map((line) => `救应：${line}`)],
  }
}

/** What a stem gives to somebody whose season lacks it. */
const stemGifts: Record<string, string> = {
  甲: '一个向上的目标',
  乙: '一点灵活变通',
  丙: '一份热情和露面的机会',
  丁: '一点专注的火候',
  戊: '一个稳固的依靠',
  己: '一个包容的环境',
  庚: '一份当断则断的果敢',
  辛: '一番细细的打磨',
  壬: '一些走出去见世面的机会',
  癸: '一份慢慢滋养的耐心',
}

const climateOf = (judged: Judged, tone: Draft['tone'], text: Line, basis: string[]): Draft => ({
  theme: 'destiny',
  subCategory: 'pattern',
  title: '时令',
  source: '调候用神',
  tone,
  text,
  basis,
})

/**
 * What the season asks for. It never speaks against the useful element: a chart that fears fire isn't short of it,
 * however cold its month.
 */
function climate(judged: Judged): Draft[] {
  const month = judged.pillars.month[1]!
  if ('亥子丑'.includes(month)) return [extremeSeason(judged, '火', ['冬天', '暖', '保暖'])]
  if ('巳午未'.includes(month)) return [extremeSeason(judged, '水', ['夏天', '润', '防暑'])]
  return mildSeason(judged)
}

function extremeSeason(
  judged: Judged,
  wanted: string,
  [season, does, care]: [string, string, string],
): Draft {
  const { useful, pillars } = judged
  const tag = useful.tags[wanted]!
  const isThere = isVisible(judged, wanted) || isMain(judged, wanted)
  const basis = [`生在${pillars.month[1]}月，时令要${wanted}`, `${wanted}在此命为${tag}`]
  if (tag === '用' || tag === '喜')
    return climateOf(
      judged,
      isThere ? 'ji' : 'zhong',
      `生在${season}，正要${wanted}来${does}，这也是此命所喜。`,
      basis,
    )
  if (tag === '闲')
    return climateOf(judged, 'zhong', `生在${season}，有一点${wanted}更舒展；行运仍看${useful.yong}。`, basis)
  return climateOf(
    judged,
    'zhong',
    isThere
      ? `生在${season}，命中已有${wanted}，够${does}了，再多反而不利。`
      : `生在${season}，日常注意${care}就好，行运仍看${useful.yong}。`,
    basis,
  )
}

/** In spring and autumn 穷通宝鉴 names stems, and only those that serve the chart are worth a word. */
function mildSeason(judged: Judged): Draft[] {
  const [day, month] = [judged.pillars.day[0]!, judged.pillars.month[1]!]
  const tagOf = (stem: string) => judged.useful.tags[stemElement(stem)]!
  const wanted = climateStemsOf(judged.pillars)
    .filter((stem) => ['用', '喜'].includes(tagOf(stem)))
    .slice(0, 2)
  const [first] = wanted
  if (!first) return []
  const isShown = wanted.every((stem) => isVisible(judged, stem))
  const lacking = wanted.find((stem) => !isVisible(judged, stem)) ?? first
  const isHidden = judged.signs.some(({ stem }) => wanted.includes(stem))
  return [
    climateOf(
      judged,
      isShown ? 'ji' : 'zhong',
      isShown
        ? '生得逢时，合用的帮手都在明处，机会来时接得住。'
        : isHidden
          ? `生来的条件有一部分，再添${stemGifts[lacking]}就更顺。`
          : {
              text: `起步靠自己，给自己添${stemGifts[lacking]}，路会好走。`,
              late: `起步靠的是自己；如今添${stemGifts[lacking]}，日子更舒展。`,
            },
      [
        `${day}${stemElement(day)}生在${month}月，合时令又合喜用的是${wanted.join('、')}`,
        wanted
          .map((stem) => {
            if (isVisible(judged, stem)) return `${stem}露在天干`
            return judged.signs.some((sign) => sign.stem === stem) ? `${stem}藏在地支` : `不见${stem}`
          })
          .join('，'),
      ],
    ),
  ]
}

/** The first luck period of a grown-up that suits the chart. */
function beginning(judged: Judged): Draft[] {
  const first = judged.periods.find(
    ({ pillar, endAge }) => endAge >= 22 && gradePillar(judged, pillar, 'luck').tone === 'ji',
  )
  if (!first) return []
  const { pillar, startAge, startYear } = first
  const { grade, stem, main } = gradePillar(judged, pillar, 'luck')
  const isEarly = startAge <= 25
  // Nobody shall wait half a life for his luck.
  const isLate = startAge > 50
  return [
    {
      theme: 'destiny',
      subCategory: 'phase',
      title: '起势',
      source: '大运分析',
      tone: isEarly ? 'ji' : 'zhong',
      text: isEarly
        ? `起势早，${startAge}岁起的${pillar}大运就有顺风。`
        : isLate
          ? `一路靠积累，每一步都算数${startAge > lastWorkingAge ? '' : `；${startAge}岁起的${pillar}大运开始轻松`}。`
          : {
              text: `起势在${startAge}岁以后，${pillar}大运开始顺起来，前面的年份用来打底。`,
              late: `起势在${startAge}岁以后，${pillar}大运开始顺起来，前面的年份都打了底。`,
            },
      basis: [`${pillar}大运：天干${stem.stem}为${stem.tag}，地支${main.stem}为${main.tag}，${grade}`],
      timing: `${startYear}年起`,
    },
  ]
}
