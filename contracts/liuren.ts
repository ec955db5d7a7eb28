import { readAnswer } from './answer.ts'
import { asRecord, record } from './read.ts'
import { figure, many, maybe, members, named, words, yes, type Of } from './shape.ts'

/** 大六壬: the compute type "liuren-view", one lesson with everything that its page shows. */

export interface LiurenOptions {
  /** Which noble leads the generals: by the hour (卯 to 申 is day), or always that of the day or of the night. */
  guishenType: 'maoyou' | 'day' | 'night'
  /** The month's general changes with the 中气, or with the 节 before it. */
  huanJiangType: 'zhongqi' | 'jiaojie'
  /** 甲戊庚牛羊 or 甲戊兼牛羊. */
  guirenQiufa: 'jiawugeng' | 'jianniuyang'
  /** How 涉害 is decided: by 孟仲季, or by counted depth. */
  shehaiType: 'mengzhongji' | 'shenqian'
}

/** The month's general isn't sent: it follows from the moment. The device's clock comes along as with every view. */
export interface LiurenViewRequest {
  /** Month 1 to 12. */
  date: [year: number, month: number, day: number, hour: number, minute: number]
  /** By how many minutes the moment is ahead of standard time, when a sundial's time was asked for. */
  sunAhead?: number
  panMode: 'normal' | 'yinpan'
  gender: 'male' | 'female'
  matter: string
  birthYear: number
  options: LiurenOptions
}

/** Style classes are "kongwang" for void branches and the generals on them, else "". */
const transmission = members({
  /** 六亲, seen from the day's stem: "官鬼". */
  liuqin: words,
  /** The stem that the branch has in the day's decade; "〇" for a void one. */
  tiangan: words,
  dizhi: words,
  tianjiang: words,
  tianjiangClass: words,
})

const lessonCell = members({ tianjiang: words, tianjiangClass: words, shang: words, xia: words })

const plateCell = members({
  tianJiang: words,
  tianPan: words,
  /** Empty for a void branch. */
  tianGan: words,
  /** The earth branch, by which the cell has its place. */
  diPan: words,
  tianJiangClass: words,
  tianPanClass: words,
})
export type LiurenPlateCell = Of<typeof plateCell>

const result = members({
  info: members({
    /** "2024年3月5日 14:30" */
    solar: words,
    /** The month's general by name, "登明". */
    yueJiang: words,
    /** The hour's branch. */
    zhanShi: words,
    jieqi: words,
    /** Only 阴盘六壬 has one, and its rule isn't known: always empty. */
    yongShen: words,
  }),
  pan: members({
    /** The heavenly branches over earthly 子 to 亥. */
    tianPan: many(words),
    diPan: many(words),
  }),
  /** From a heavenly branch to the general that rides on it. */
  tianJiang: named(words),
  /** What each general stands for. */
  tianJiangInfo: named(words),
  /** From a spirit to its branch. */
  shenSha: named(words),
  /** The first lesson first. */
  siKe: many(members({ shang: words, xia: words })),
  sanChuan: members({
    chuChuan: words,
    zhongChuan: words,
    moChuan: words,
    /** The rule that found the first one: "贼克". */
    chuanMethod: words,
    /** Its finer name: "重审". */
    chuanSubType: words,
  }),
})
export type LiurenResult = Of<typeof result>

const yinpanColumn = many(members({ zhi: words, jiang: words, jiangClass: words }))
const yinpanTransmissions = members({
  ganCol: yinpanColumn,
  yongGan: words,
  zhiCol: yinpanColumn,
  yongZhi: words,
  shi: words,
  yun: words,
  ming: words,
})

/** Longer texts have a line for each thought. */
const reading = members({
  missing: yes,
  /** Few patterns of the classic fit: the texts speak about class and positions only. */
  fallback: yes,
  keTiNames: many(words),
  keYi: words,
  jieYue: words,
  duanYue: words,
  classics: words,
})
export type LiurenReading = Of<typeof reading>

/** What the lesson says about one kind of matter; matched when the typed matter is of this kind. */
const matterLine = members({ label: words, text: words, matched: yes })
export type LiurenMatterLine = Of<typeof matterLine>

const spiritGroup = members({
  zhi: words,
  /** Where in the lesson the branch stands: "日干·初传". */
  role: words,
  list: many(words),
})
export type LiurenSpiritGroup = Of<typeof spiritGroup>

const analysis = members({
  keGeHints: many(members({ name: words, jixiong: words, duanyu: words })),
  sanChuanTrend: words,
  wangXiangInfo: many(words),
  tianJiangXiangYi: many(words),
  leiShenHint: words,
  shenShaHints: many(members({ name: words, pos: words, duanyu: words, jixiong: words })),
  /** `isAsked`: the line speaks to the question, or to how things go when there is none. */
  biFaHints: many(members({ title: words, duanyu: words, isAsked: yes })),
})
export type LiurenAnalysis = Of<typeof analysis>

const judgement = members({
  verdict: members({ toneLabel: words, headline: words }),
  analysis: many(members({ stepLabel: words, items: many(members({ label: words, text: words })) })),
  warnings: many(members({ text: words })),
})
export type LiurenJudgement = Of<typeof judgement>

const view = members({
  result,
  sizhu: members({
    yearGan: words,
    yearZhi: words,
    monthGan: words,
    monthZhi: words,
    dayGan: words,
    dayZhi: words,
    hourGan: words,
    hourZhi: words,
  }),
  /** "正月廿五" */
  lunarDate: words,
  lunarMonth: figure,
  /** The term in force and the next one, each with its minute. */
  jieqiInfo: words,
  /** The pillar of the birth year. */
  nianMing: words,
  /** The pillar of the person's present year, with the age that it is counted by. */
  xingNian: words,
  kongWang: words,
  maXingDisplay: words,
  /** "亥将子时" */
  juInfo: words,
  /** "甲子旬，戌亥空" */
  xunKongInfo: words,
  /** 初传, 中传, 末传. */
  sanChuanDisplay: many(transmission),
  /** Its rules aren't known: always null. */
  yinpanSanChuan: maybe(yinpanTransmissions),
  /** The fourth lesson first, as it is drawn. */
  siKeDisplay: many(lessonCell),
  /** Four rows of four; only the rim has content. */
  yinpanRows: many(many(plateCell)),
  /** The same as `result.tianJiang`. */
  tianJiangMap: named(words),
  keTiNames: many(words),
  jieShuo: maybe(reading),
  shixiangList: many(matterLine),
  /** A whole old book would have to be quoted: always null. */
  jiyingQianData: maybe(members({ key: words, content: words })),
  shenshaGroups: many(spiritGroup),
  duanKeAnalysis: maybe(analysis),
  duanyuMatch: maybe(judgement),
  answer: readAnswer,
})
export type LiurenViewAnswer = Of<typeof view>

export function readLiurenView(answer: unknown): LiurenViewAnswer {
  // A lesson without its pillars can't be checked by anybody.
  record(asRecord(answer), 'sizhu')
  return view(answer)
}

/** What the page shows before the first answer, and takes every part of a former lesson away. */
export const emptyLiurenView = (): LiurenViewAnswer => view({})
