import type { LiurenAnalysis, LiurenJudgement, LiurenSpiritGroup } from '../../../contracts/liuren.ts'
import { branches } from '../../calendar/ganzhi.ts'
import { seasonalState, type ElementRelation } from '../../calendar/element-relation.ts'
import { matterOf, type MatterKind } from '../../classics/matters.ts'
import { generalTexts } from './generals.ts'
import type { LiurenLesson } from './lesson.ts'
import type { Lean, MatterAnswer } from './matters.ts'
import type { LessonName } from './names.ts'
import type { FoundPattern, Luck } from './patterns.ts'
import { strongestFirst } from './reading.ts'
import { elementOf, relationOf, rules } from './signs.ts'
import { explainSpirits } from './spirits.ts'

/** How a lesson is judged step by step. The order is the usual teaching, the scale behind the verdict is ours. */

const sentNames = ['初传', '中传', '末传']

const season = ({ pillars }: LiurenLesson, sign: string) => seasonalState(elementOf(sign), pillars.month[1]!)

function aboutGeneral({ plate, isHollow }: LiurenLesson, branch: string): string {
  const name = plate.rider(branch)
  const { sign, free, held } = generalTexts[name]!
  return `${branch}乘${name}（${sign}）：${isHollow(branch) || rules(branch, name) ? held : free}。`
}

/** "寅生巳", whichever of the two is named first. */
const between = (one: string, other: string): string =>
  ({
    bears: `${one}生${other}`,
    rules: `${one}克${other}`,
    same: one === other ? `同为${one}` : `${one}${other}同类`,
    isRuledBy: `${other}克${one}`,
    isBornBy: `${other}生${one}`,
  })[relationOf(one, other)]

/** How the transmissions pass on to each other, and what reaches the day's stem in the end. */
function trendOf(lesson: LiurenLesson): string {
  const { sent, stem, isHollow } = lesson
  const [first, middle, last] = sent
  const chain = `${between(first, middle)}，${between(middle, last)}`
  if (sent.every(isHollow)) return `${chain}；三传都落空，走势不实，好坏都减半。`
  const end = {
    bears: `末传${last}生日干${stem}，结局有助力`,
    rules: `末传${last}克日干${stem}，结局有压力`,
    same: `末传${last}与日干${stem}同类，结局靠自己`,
    isRuledBy: `日干${stem}克末传${last}（财），结局能到手`,
    isBornBy: `日干${stem}生末传${last}，结局要付出`,
  }[relationOf(last, stem)]
  return `${chain}；${end}${isHollow(last) ? `，但${last}落空，不可全信` : ''}。`
}

/** 类神: the general who stands for a kind of matter. */
const signOfMatter: Partial<Record<MatterKind, string>> = {
  财运: '青龙',
  考试: '朱雀',
  婚姻: '六合',
  合作: '六合',
  疾病: '白虎',
  出行: '白虎',
  失物: '玄武',
  官非: '勾陈',
  家宅: '勾陈',
  工作: '贵人',
  见人: '贵人',
}

function signHint(lesson: LiurenLesson, matter: string): string {
  const kind = matterOf(matter)
  const general = kind && signOfMatter[kind]
  if (!general) return ''
  const branch = branches.find((each) => lesson.plate.rider(each) === general)!
  const places = [
    lesson.onStem === branch && '干上',
    lesson.onBranch === branch && '支上',
    lesson.sent.includes(branch) && sentNames[lesson.sent.indexOf(branch)],
  ].filter(Boolean)
  const where = places.length ? `在${places.join('、')}，与此事直接相关` : '不在干支和三传，此事牵动不大'
  return `问${kind}看${general}：乘${branch}，${where}${lesson.isHollow(branch) ? '；落空，力量不足' : ''}。`
}

export function analyse(
  lesson: LiurenLesson,
  names: LessonName[],
  patterns: FoundPattern[],
  spirits: LiurenSpiritGroup[],
  matter: string,
): LiurenAnalysis {
  return {
    keGeHints: names.map(({ name, luck, text }) => ({ name, jixiong: luck, duanyu: text })),
    sanChuanTrend: trendOf(lesson),
    wangXiangInfo: [
      ['日干', lesson.stem],
      ['日支', lesson.branch],
      ...lesson.sent.map((sign, at) => [sentNames[at], sign]),
    ].map(([role, sign]) => `${role}${sign}${elementOf(sign!)}${season(lesson, sign!)}`),
    tianJiangXiangYi: lesson.sent.map((branch, at) => sentNames[at]! + aboutGeneral(lesson, branch)),
    leiShenHint: signHint(lesson, matter),
    shenShaHints: explainSpirits(spirits),
    biFaHints: strongestFirst(patterns).map(({ title, brief }) => ({ title, duanyu: brief })),
  }
}

const weights: Record<Luck, number> = { 吉: 1, 平: 0, 凶: -1 }

/** What one sign does for another, as a figure. */
const help: Record<ElementRelation, number> = { bears: 2, same: 0.5, isRuledBy: 1, isBornBy: -1, rules: -2 }

const tones: [atLeast: number, label: string, toDo: string, toAwait: string][] = [
  [4, '顺', '助力多，可以放手去做', '助力多，往好处走'],
  [1.5, '偏顺', '大体可行，留意个别阻碍', '大体向好，留意个别反复'],
  [-1.5, '平', '有利有弊，看怎么做', '有利有弊，还没有定'],
  [-4, '偏难', '阻力较多，宜缓一步', '阻力较多，要多费心'],
  [-Infinity, '难', '眼下不利，先守住再说', '眼下不利，要多加小心'],
]

/** Nobody should put off a doctor or a search because a lesson says "宜缓一步". */
const awaited: (MatterKind | undefined)[] = ['疾病', '孕育', '行人', '失物']

/** The verdict on the whole lesson may soften the answer to the question, and never turns it around. */
function toneOf(score: number, lean: Lean | undefined) {
  const place = tones.findIndex(([atLeast]) => score >= atLeast)
  return lean === undefined ? place : Math.min(Math.max(place, 1 - lean), 3 - lean)
}

export function judge(
  lesson: LiurenLesson,
  names: LessonName[],
  patterns: FoundPattern[],
  matters: MatterAnswer[],
  matter: string,
): LiurenJudgement {
  const { stem, branch, onStem, onBranch, sent, plate, relative, isHollow } = lesson
  const real = (sign: string, value: number) => (isHollow(sign) ? value / 2 : value)
  const score =
    real(onStem, help[relationOf(onStem, stem)]) +
    real(sent[0], help[relationOf(sent[0], stem)]) / 2 +
    real(sent[2], help[relationOf(sent[2], stem)]) +
    sent.reduce((sum, each) => sum + (generalTexts[plate.rider(each)]!.isKind ? 0.5 : -0.5), 0) +
    [...names, ...patterns].reduce((sum, { luck }) => sum + weights[luck], 0) / 2
  const asked = matters.find(({ matched }) => matched)
  const kind = matterOf(matter)
  const place = toneOf(score, asked?.lean)
  const [, toneLabel, toDo, toAwait] = tones[place]!
  const words = awaited.includes(kind) ? toAwait : toDo
  const ordered = strongestFirst(patterns)
  const reason = ordered.find(({ luck }) => weights[luck] === Math.sign(2 - place)) ?? ordered[0]

  const parties = {
    bears: `日干${stem}生日支${branch}：我为对方付出`,
    rules: `日干${stem}克日支${branch}：我管得住对方`,
    same: `日干${stem}与日支${branch}同类：彼此相当`,
    isRuledBy: `日支${branch}克日干${stem}：对方压着我`,
    isBornBy: `日支${branch}生日干${stem}：对方肯帮我`,
  }[relationOf(stem, branch)]
  const upper = (role: string, above: string, below: string) =>
    `${role}上${above}：${between(above, below)}${isHollow(above) ? '，但落空' : ''}。`

  return {
    verdict: {
      toneLabel,
      // The weather is neither easy nor hard.
      headline: kind === '天气' ? asked!.text : reason ? `${words}。${reason.brief}。` : `${words}。`,
    },
    analysis: [
      {
        stepLabel: '一、看主客',
        items: [
          { label: '自己', text: upper('干', onStem, stem) },
          { label: '对方', text: upper('支', onBranch, branch) },
          { label: '彼此', text: `${parties}。` },
        ],
      },
      {
        stepLabel: '二、看三传',
        items: [
          ...['开头', '经过', '结局'].map((label, at) => {
            const sign = sent[at]!
            return {
              label,
              text: `${sign}为${relative(sign)}，本月为${season(lesson, sign)}${isHollow(sign) ? '，落空' : ''}。`,
            }
          }),
          { label: '走势', text: trendOf(lesson) },
        ],
      },
      {
        stepLabel: '三、看天将',
        items: sent.map((sign, at) => ({ label: sentNames[at]!, text: aboutGeneral(lesson, sign) })),
      },
      ...(asked
        ? [
            {
              stepLabel: '四、看所问',
              items: [
                { label: asked.label, text: asked.text },
                { label: '类神', text: signHint(lesson, matter) },
              ].filter(({ text }) => text),
            },
          ]
        : []),
    ],
    warnings: ordered
      .filter(({ luck }) => luck === '凶')
      .slice(0, 3)
      .map(({ brief }) => ({ text: brief })),
  }
}
