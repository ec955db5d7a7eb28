import type { NameAnalysisResult } from '@contracts/naming/analysis'
import type { ReadingRow } from '@/components/chart/reading-rows.vue'

/** Turns an analysis into tabs of cards. What the answer leaves out has no card, and a tab without cards stays away. */

export interface NameCard {
  caption: string
  /** From 0 to 100. */
  score?: number
  /** Beside the caption, where there is no score. */
  note?: string
  /** Its rows are numbered rather than named. */
  isList?: boolean
  rows: ReadingRow[]
}

type Section<Part extends keyof NameAnalysisResult> = NonNullable<NameAnalysisResult[Part]>

const tabNames = {
  zodiac: '生肖分析',
  sixRelations: '六亲',
  bazi: '八字五行',
  sound: '音韵',
  hexagram: '卦象',
  constellation: '星座',
} as const

export type NameTab = keyof typeof tabNames

const good = 'var(--color-success)'
const bad = 'var(--color-danger)'

const listed = (texts: readonly string[]): ReadingRow[] =>
  texts.map((value, at) => ({ label: String(at + 1), value }))

function zodiacCards(zodiac: Section<'zodiac'>): NameCard[] {
  const { shengxiao, sanhe, liuhe, sanHui, xiChong, xiangHai, suggestions } = zodiac
  const partRow = (
    label: string,
    rules: readonly { reason: string; radicals: string[] }[],
    color: string,
  ) => ({
    label,
    color,
    value: rules.map(({ reason, radicals }) => `${reason}（${radicals.join('、')}）`).join('\n'),
  })
  return [
    ...zodiac.chars.map((each) => ({
      caption: `"${each.char}"字分析`,
      score: each.zodiacScore,
      rows: [
        {
          label: '基本',
          value: [
            each.stroke && `康熙${each.stroke}画`,
            each.wuxing && `五行${each.wuxing}`,
            each.radical && `${each.radical}部`,
          ]
            .filter(Boolean)
            .join(' · '),
        },
        partRow('✓喜', each.favorable, good),
        partRow('✗忌', each.unfavorable, bad),
        ...(each.favorable.length || each.unfavorable.length
          ? []
          : [{ label: '字形', value: `与属${shengxiao}无冲无碍` }]),
      ],
    })),
    { caption: '改善建议', isList: true, rows: listed(suggestions) },
    {
      caption: `${shengxiao}生肖信息`,
      score: zodiac.totalScore,
      rows: [
        { label: '三合', value: sanhe.join('、') },
        { label: '六合', value: liuhe },
        { label: '三会', value: sanHui.join('、') },
        { label: '相冲', value: xiChong },
        { label: '相害', value: xiangHai },
      ],
    },
  ]
}

const relationMarks: Record<string, string> = { good: '✔', bad: '✘' }

function relationCards({ shengxiao, summary, positions }: Section<'sixRelations'>): NameCard[] {
  return [
    {
      caption: '六亲关系概览',
      note: `${shengxiao}生肖`,
      rows: [{ label: '统计', value: `吉 ${summary.good} · 中 ${summary.neutral} · 凶 ${summary.bad}` }],
    },
    ...positions.map(({ label, char, zodiacScore, desc, ageRange, relations }) => ({
      caption: `${label}「${char}」`,
      score: zodiacScore,
      rows: [
        { label: '影响', value: [desc, ageRange].filter(Boolean).join(' · ') },
        ...relations.map((each) => ({
          label: each.label,
          value: `${relationMarks[each.level] ?? '○'} ${each.verdict}`,
        })),
      ],
    })),
  ]
}

const statusNames = { good: '喜用', bad: '忌神', neutral: '中性' }
const statusColors = { good, bad, neutral: undefined }

function birthCards(bazi: Section<'bazi'>): NameCard[] {
  const counts = Object.entries(bazi.wuxingCount)
    .filter(([, count]) => count)
    .map(([element, count]) => `${element}${count}`)
  const lacking = bazi.lackWuxing.map((element) => `缺${element}`)
  return [
    {
      caption: '姓名五行补益',
      score: bazi.score,
      rows: bazi.charAnalysis.map(({ char, wuxing, status, desc }) => ({
        label: `${char} ${wuxing}`,
        value: `${statusNames[status]}，${desc}`,
        color: statusColors[status],
      })),
    },
    {
      caption: '八字五行匹配',
      rows: [
        { label: '日主', value: `${bazi.dayGan} · ${bazi.dayWuxing}` },
        { label: '身强弱', value: `${bazi.shenQiangRuo}（月令${bazi.yueLing}）` },
        { label: '同/异', value: `同党${bazi.tongDangPct}% / 异党${bazi.yiDangPct}%` },
        { label: '五行', value: [...counts, ...lacking].join(' ') },
        { label: '喜', value: bazi.xiyong.join('、') },
        { label: '忌', value: bazi.jishen.join('、') },
      ],
    },
  ]
}

const soundCards = ({ issues }: Section<'sound'>): NameCard[] => [
  {
    caption: '音韵问题',
    isList: true,
    rows: issues.length ? listed(issues) : [{ label: '✓', value: '音韵搭配和谐，无明显问题' }],
  },
]

function numberRows(shuli: Section<'shuli'>): ReadingRow[] {
  const { cha, stars } = shuli
  const row = (
    label: string,
    count: number,
    { heShu, gua, type, text, basis }: typeof shuli.zong,
  ): ReadingRow => ({
    label,
    value: [[`${count}画`, heShu && `合数${heShu}`, gua, type].filter(Boolean).join(' · '), text, basis]
      .filter(Boolean)
      .join('\n'),
  })
  return [
    row('总格', shuli.zongGe, shuli.zong),
    row('人格', shuli.renGe, shuli.ren),
    row('地格', shuli.diGe, shuli.di),
    { label: '差数', value: cha ? `${cha.value} ${cha.text}` : '' },
    { label: '尾数星', value: stars ? `人格${stars.ren}；总格${stars.zong}` : '' },
  ]
}

function hexagramCards({ hexagram, shuli }: NameAnalysisResult): NameCard[] {
  const cards: NameCard[] = []
  if (hexagram) {
    const { benMingGua: gua, totalStrokes, nameStrokes, daYunList, currentDaYun, currentLiuNian } = hexagram
    cards.push(
      {
        caption: '本命卦',
        note: '字形笔画',
        rows: [
          { label: '卦名', value: gua.fullName, color: 'var(--theme-accent)' },
          {
            label: '上卦',
            value: `${gua.upperName}（${gua.upperElement}） 姓 ${totalStrokes - nameStrokes}画`,
          },
          { label: '下卦', value: `${gua.lowerName}（${gua.lowerElement}） 名 ${nameStrokes}画` },
          { label: '卦义', value: gua.desc },
          {
            label: '笔画取法',
            value: '本命卦按字形笔画计算，缺字按康熙表补足；下方姓名数理统一使用康熙笔画，总画可能不同。',
          },
        ],
      },
      {
        caption: '大运卦',
        note: '每10年一卦',
        rows: daYunList.map(({ startAge, endAge, fullName, desc }) => ({
          label: `${startAge}-${endAge}岁`,
          value: [fullName, desc].filter(Boolean).join('\n'),
          marked: startAge === currentDaYun?.startAge,
        })),
      },
      {
        caption: '当前大运流年',
        rows: currentLiuNian.map(({ age, yaoName, yaoValue, phase, label }) => ({
          label: `${age}岁`,
          value: `${yaoName}（${yaoValue}） ${phase} ${label}`,
          marked: age === hexagram.currentAge,
        })),
      },
      { caption: '当前大运卦特性', rows: [{ label: '特性', value: currentDaYun?.desc ?? '' }] },
    )
  }
  // Below the hexagram, whose note speaks of it, and before the periods that follow from it.
  if (shuli) cards.splice(1, 0, { caption: '姓名数理', note: shuli.strokeBasis, rows: numberRows(shuli) })
  return cards
}

function starCards(stars: Section<'constellation'>): NameCard[] {
  const { constellation: sign, nayinWuxing, wuxingFortune, constellationFortune: fortune } = stars
  return [
    {
      caption: '星座与纳音',
      rows: [
        { label: '星座', value: sign ? `${sign.name} · ${sign.element}象` : '' },
        { label: '特质', value: sign?.traits ?? '' },
        { label: '纳音', value: nayinWuxing },
      ],
    },
    {
      caption: '运势参考',
      rows: [
        { label: '五行运', value: wuxingFortune },
        { label: '星座运', value: fortune ? `${fortune.title}\n${fortune.desc}` : '' },
      ],
    },
  ]
}

export function cardsOf(result: NameAnalysisResult, tab: NameTab): NameCard[] {
  const { zodiac, sixRelations, bazi, sound, constellation } = result
  const cards = {
    zodiac: () => (zodiac ? zodiacCards(zodiac) : []),
    sixRelations: () => (sixRelations ? relationCards(sixRelations) : []),
    bazi: () => (bazi ? birthCards(bazi) : []),
    sound: () => (sound ? soundCards(sound) : []),
    hexagram: () => hexagramCards(result),
    constellation: () => (constellation ? starCards(constellation) : []),
  }[tab]()
  return cards
    .map((card) => ({ ...card, rows: card.rows.filter(({ value }) => value) }))
    .filter(({ rows }) => rows.length)
}

export const tabsOf = (result: NameAnalysisResult): { value: NameTab; label: string }[] =>
  (Object.keys(tabNames) as NameTab[])
    .filter((tab) => cardsOf(result, tab).length)
    .map((value) => ({ value, label: tabNames[value] }))

/** The whole in a few words, for whoever opens a shared link. */
export function analysisInWords({
  totalScore,
  grade,
  scores,
  hexagram,
  shuli,
  suggestions,
}: NameAnalysisResult) {
  const numberText = (count: number, { type, text }: Section<'shuli'>['zong']) => `${count}画 ${type} ${text}`
  return {
    总分: `${totalScore}，${grade}`,
    生肖形象: scores.zodiac,
    八字五行: scores.bazi,
    音韵和谐: scores.sound,
    ...(hexagram && { 本命卦: hexagram.benMingGua.fullName }),
    ...(shuli && {
      总格: numberText(shuli.zongGe, shuli.zong),
      人格: numberText(shuli.renGe, shuli.ren),
      地格: numberText(shuli.diGe, shuli.di),
    }),
    综合建议: suggestions.join('；'),
  }
}
